-- The world map under one and two fingers, and the search for a point that can be reached.
local units, panels = require("units"), require("panels")
local v, press, move, release = units.v, panels.press, panels.move, panels.release
require("field")

press(10, 10, 9)   -- was down before the map, and never counts
local object, rectangle = panels.box(panels.panel("panel"), "map", 0, 0, 400, 200)
rectangle.pivot = { x = 0, y = 0 }
local map = object:AddComponent("UIMapTouchCtl")
local function shows(scale, x, y)
    units.near(v(object.localScale.x, rectangle.anchoredPosition.x, rectangle.anchoredPosition.y), scale, x, y)
end
driver.wait()
shows(0.75, 50, 25)
assert(map.m_targetW == 1080 and map.m_targetH == 1080)

press(500, 500)
move(550, 500)
shows(0.75, 50, 25)
press(650, 500, 2)
shows(0.75, 50, 25)
move(750, 500, 2)
shows(1.75, -150, -75)
move(950, 500, 2)
shows(2, -200, -100)
release(950, 500, 2)
move(560, 480)
shows(2, -190, -120)
move(1500, 480)
shows(2, 0, -120)

-- Zooming out keeps it at the edge.
press(1100, 480, 2)
move(1300, 480, 2)
shows(1.5, 0, -70)
map:UpdateRect(0 / 0)
shows(1.5, 0, -70)
map._MoveOffset = map:SetOffsetCenter({ x = 250, y = 0 }, 2)
map:UpdateRect(2)
shows(2, -300, 0)

local function found(x, z)
    assert(map._bFind == 1)
    units.near(v(map._posX, 0, map._posZ), x, 0, z, 0.7)
end
map:QueryNearPos(v(0, 0, 0), v(10, 0, 5))
found(10, 5)
map:QueryNearPos(v(0, 0, 0), v(30, 0, 0))
found(19.5, 0)
map:QueryNearPos(v(20.5, 0, 0), v(30, 0, 0))
assert(map._bFind == 0, "from inside the wall")
map:QueryNearPosWithTest(v(20.5, 0, 0), v(30, 0, 0), 3)
assert(map._bFind == 0)
map:QueryNearPosWithTest(v(0, 0, 0), v(5, 0, 0), 3)
found(19.5, 0)
-- Each of these marches ends.
for _, width in ipairs({ 0, 0.004, -3, 1e30, 0 / 0 }) do
    map:QueryNearPosWithTest(v(1, 0, 1), v(5, 0, 1), width)
    map:QueryNearPosWithTest(v(1, 0, 1), v(1, 0, 1), width)
end
units.logged()
