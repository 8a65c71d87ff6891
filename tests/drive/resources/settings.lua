-- What scripts can set of loading, and its logs.
--! options --lua @DRIVE@/resources/lua
local loads = require("loads")
local same, ask, told, path = loads.same, loads.ask, loads.told, loads.path
local function fails(text, ...) same(select(2, pcall(...)), text) end

fails("LuaAsyncLoadResource: first param must be string", GameUtil.AsyncLoad, nil, print)
fails("LuaAsyncLoadResource: second param must be function", GameUtil.AsyncLoad, "a")
fails("LuaSyncLoadResource: first param must be string", GameUtil.SyncLoad)
loads.logged()
GameUtil.AsyncLoad("", error)
driver.wait(5)
same(loads.logged(), "")
assert(GameUtil.SyncLoad("none") == nil and loads.logged():find("LuaSyncLoadResource failed to load: none$"))

-- The logs. Under the driver no time passes inside a frame.
same(GameUtil.GetIOLog(), "=============iolog=============\ntotal time: 0 ms\n")
GameUtil.EnableResLog(true, true)
GameUtil.SyncLoad(path("red"))
ask("red")
GameUtil.EnableResLog(false)
assert(loads.logged():find("^F%d+: LoadAssetBundle begin"))
same(GameUtil.GetResLog():gsub("F" .. driver.frame() .. ": ", "F: "):gsub(path("red"), "red"):gsub("red@ [%d.]+", "red@"), [[
===========Reslog==========
F: LoadAssetBundle begin: red@
F: CreateFromMemoryImmediate: red @ 0 ms
F: LoadAssetBundle finish: red@
F: AssetBundle.Load finish: red@
F: LoadAsset finish: red@
F: LoadRes: red @ 0 ms
F: UnloadAssetBundle: red@
F: AsyncLoad: red (cached)
total load time: 0 ms
total async load time: 0 ms
total CreateFromMemoryImmediate time: 0 ms
]])
assert(GameUtil.GetIOLog():find("=\ntextures/red.png.z3kext @ %S+ ms\ntotal time: %S+ ms\n$"))
told()

-- The frames that a tree takes.
local function frames(...)
    GameUtil.ClearResourceCache()
    local first = driver.frame()
    ask("wall", true, ...)
    while told() == "" do driver.wait() end
    return driver.frame() - first
end
local usual = frames()
assert(usual > 0 and frames() == usual and frames(true) == 0)
GameUtil.SetDefaultSyncIO(true)
assert(frames() == 0 and frames(false) == usual)
GameUtil.SetCreateImmidiateThreshold(0)
assert(frames() > 0)
GameUtil.SetDefaultCreateImmidiate(true)
assert(frames() == 0 and frames(nil, false) > 0)
GameUtil.SetLoadCountLimit(1)
assert(frames() >= 7, "four files of two actions each")
GameUtil.SetLoadCountLimit(0)

-- A delay for testers: 1 to 2 seconds here.
GameUtil.SetDefaultSyncIO(false)
GameUtil.SetResDelay(2, false)
assert(frames() > 60 and frames() < 125 + usual)
ask("wall")
same(told(), "wall")
GameUtil.SetResDelay(2, true)
same(table.concat({ tostring(GameUtil.GetResDelay()), tostring(select(2, GameUtil.GetResDelay())) }, " "), "2 true")
ask("wall")
same(told(59), "")
same(told(63), "wall")
GameUtil.SetResDelay(0)

-- A separate file is read out of the packages once, also by the next client.
loads.read()
for _, read in ipairs({ "floor", "" }) do
    GameUtil.ClearResourceCache()
    ask("floor")
    same(told(10), "floor")
    same(loads.read(), read)
end
same(GameUtil.SyncLoad(path("floor")).text, "heights")
local script = EntryPoint.AssetsPath .. "/next.lua"
require("write_file")(script, 'local l = require("loads") l.ask("floor") l.same(l.told(10), "floor") l.same(l.read(), "")')
same(os.execute(("%s --drive '%s'"):format(os.getenv("CLIENT"), script)), 0)

-- The check of all skill effects.
loads.logged()
GameUtil.CheckSkillGfx()
driver.wait(20)
same(io.open(EntryPoint.AssetsPath .. "/checkskillgfx.txt"):read("*a"),
    "models/wall.prefab.z3kext\nmodels/none\nmodels/wall.prefab.z3kext\nCheck skill gfx finished, count = 3")
assert(loads.logged():find("gfx load: models/none\n.*\nload failed\ngfx load: models/wall"))
