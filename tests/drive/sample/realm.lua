-- The key K opens the territory map: a click sends the scout round the lake, and where he arrives turns red.
--! options --lua @SAMPLE@/packages/lua
local panels = require("panels")
local realm, walker = require("shown.realm"), require("shown.walker")
driver.resize(640, 360)
driver.step(1 / 20)
driver.wait(function() return walker.host end)
local stand = walker.host.object.position

local function redness(x, y)
    local r, g = driver.pixel(x, y)
    return r - g
end
local goal, beside, onMinimap = { 225, 290 }, { 200, 325 }, { 526, 328 }   -- north of the lake

panels.type("k")
driver.wait(10)
local ground, paper = redness(unpack(beside)), redness(unpack(onMinimap))
panels.tap(unpack(goal))
for _ = 1, 200 do
    driver.wait()
    assert(GameUtil.VMRNowTouchCellIsCanCross(realm.scout.object.position), "the scout is on blocked ground")
end
assert(redness(unpack(beside)) > ground + 40 and redness(unpack(onMinimap)) > paper + 40)

panels.type("h")
assert(redness(unpack(beside)) < ground + 20)
panels.type("h")
local tint = redness(unpack(beside))
panels.type("g")
driver.wait(4)
assert(redness(unpack(beside)) > tint + 40)
local scoutsLeast = 255
for x = 215, 229 do
    for y = 290, 306 do scoutsLeast = math.min(scoutsLeast, redness(x, y)) end
end
assert(scoutsLeast < 60, "the colour lies below the scout")

-- The host has stayed, and has its camera and its panels back.
panels.type("k")
driver.wait(2)
assert(GameUtil.DistanceH(walker.host.object.position, stand) < 0.01)
assert(GameUtil.DistanceH(Scene.FindWithTag("MainCamera").position, stand) < 20)
assert(Scene.Find("portrait") and not Scene.Find("realm panel"))
