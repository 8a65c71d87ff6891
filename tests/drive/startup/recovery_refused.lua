-- Recovery that can't empty the asset folder, here because there is none, ends the client: the update and the game's start
-- are over by then.
--! options --set AssetsPath=
os.execute("rm -r '" .. EntryPoint.AssetsPath .. "'")
driver.log()
driver.message("Boot", "RecoveryClient", "")
local ok, text = pcall(driver.wait, 3)
assert(not ok and text:find("the client has quit", 1, true), text)
driver.quit(0)
