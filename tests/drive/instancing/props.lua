-- Props that are drawn together: some that have grown since their creation, and areas that hide them.
local u, view, paint = require("units"), require("flat_view"), require("paint")
local v, red = u.v, { 255, 0, 0 }
local function rock(parent, x)
    local made = GameObject.CreatePrimitive(3)
    paint(made, "Unlit", 1, 0, 0)
    made.parent, made.position = parent, v(x, 0, 0)
    return made
end

-- Grown from nothing to 6 units, in part with its parent. Only its edge is in the picture.
local root = GameObject.New("CullingObjects")
local boulder = rock(root, 0)
boulder.localScale = v(0, 0, 0)
boulder:AddComponent("NormalInstancing")
boulder.localScale, root.localScale = v(2, 2, 2), v(3, 3, 3)
boulder.position = v(6.5, 0, 0)
driver.wait(3)
view.shows(3.95, 0, red)
boulder:Destroy()
root.localScale = v(1, 1, 1)

-- The same with only its model.
local hill = GameObject.New("hill")
local model = rock(hill, 0)
hill:AddComponent("NormalInstancing")
hill.position = v(6.5, 0, 0)
driver.wait(3)
model.localScale = v(6, 6, 6)
driver.wait(3)
view.shows(3.95, 0, red)
hill:Destroy()

-- Two areas that show only themselves. The house has a wing in the other one; the flag was put on it later.
for x = 0, 20, 20 do
    local box, rule = GameObject.New("area"), CullingAreaSettings_Auto.CullingAreaSettings_Auto()
    box.position, box.localScale = v(x, 0, 0), v(4, 4, 4)
    rule.script, rule.cullingOptions = box:AddComponent("CullingArea_Auto"), 1
    rule.script.areaList = { rule }
end
local house = rock(root, 0)
rock(house, 20)
house:AddComponent("NormalInstancing")
local flag = rock(house, 1):GetComponent("Renderer")
driver.wait(3)
local walker = GameObject.New("walker")
walker:AddComponent("CullingCamera_Auto")
for _, case in ipairs({ { 1, red, true }, { 20, red, false }, { 40, view.black, false }, { 1, red, true } }) do
    local x, color, isFlagShown = unpack(case)
    walker.position = v(x, 0, 0)
    driver.wait(12)
    view.shows(0, 0, color)
    assert(flag.enabled == isFlagShown, x)
    assert(not house:GetComponent("Renderer").enabled, "it would be drawn twice")
end
u.logged()
