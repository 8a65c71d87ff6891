-- Relative folders: the assets lie beside the program, the scripts in the assets.
--! options --set AssetsPath=./tests/assets/relative --set LuaPath=../scripts --set BackupAssetsPath=/elsewhere
local log = driver.log()
local assets = log[1].text:match("^AssetsPath: (/.*/%./tests/assets/relative)$")
assert(assets and EntryPoint.AssetsPath == assets, log[1].text)
assert(EntryPoint.LuaPath == assets .. "/../scripts", EntryPoint.LuaPath)
assert(EntryPoint.BackupAssetsPath == "assets://res_base")
