-- The workshop: its joystick, board and obstacles don't get in each other's way, and the README's console lines work.
--! options --lua @SAMPLE@/packages/lua --set IsQHVEditor=true --gizmos
local u, panels = require("units"), require("panels")
driver.step(1 / 30)
driver.wait(3)
local sampler = Scene.Find("yard"):GetComponent("NavSample")
local function triangles() return sampler.Dbgrendermesh:GetTriangleCount() end
local whole = triangles()
assert(whole > 0 and #driver.gizmos() == 63 + 12 + 5)

local figure = Scene.Find("figure")
panels.press(170, 160)
panels.move(400, 160)
driver.wait(30)
panels.release(400, 160)
assert(figure.position.x > 2 and math.abs(figure.position.y) < 0.2)

panels.press(1550, 200)
panels.move(1750, 200)
panels.release(1750, 200)
assert(select(2, driver.pixel(1650, 200)) == 0, "a red line")
panels.type("c")
assert(select(2, driver.pixel(1650, 200)) > 200)
assert(triangles() == whole, "no obstacle under the controls")

for button = 0, 1 do
    for _, down in ipairs({ true, false }) do
        driver.mouse(button, down, 800, 350)
        driver.wait()
    end
    assert((triangles() > whole) == (button == 0))
end

local maker = Scene.Find("landscape"):GetComponent("RandomMapMaker")
local old = maker._cubeList[1]
local readme = io.open(os.getenv("SAMPLE") .. "/../README.md"):read("*a")
for line in readme:match("build/console 127.0.0.1 7700\n(.-)```"):gmatch("[^\n]+") do assert(loadstring(line))() end
assert(old.isnil and #maker._cubeList == 28 * 14 and Scene.Find("area"):GetComponent("GizmosArea").m_Radius == 5)
u.logged()
