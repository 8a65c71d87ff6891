-- What hides the player turns transparent; a structure's rim lights under the mouse and pulses while it is created.
local u, view, paint = require("units"), require("flat_view"), require("paint")
local v = u.v
local function thing(primitive, name, layer, position)
    local object = GameObject.CreatePrimitive(primitive)
    object.name, object.layer, object.position = name, layer, position
    return object
end
local behind = thing(3, "behind", 0, v(0, 0, 5))
paint(behind, "Unlit", 0, 0, 1)
local roof = thing(3, "roof", 9, v(0, 0, -7))
local shared = paint(roof, "Lit", 1, 0, 0, 0.25)
roof:GetComponent("Renderer").sharedMaterial = shared
roof:AddComponent("BuildingFadeInOut")
roof:AddComponent("CameraCoverTransparent")
driver.wait(31)   -- it has faded in
local red, _, blue = view.at(0, 0)
assert(red > 20 and blue == 0, "opaque, whatever its alpha")

view.eye:AddComponent("CameraCoverCheck")
driver.wait(11)
view.shows(0, 0, { red / 4, 0, 191 })
assert(shared.renderQueue == 2000, "others that share its material stay opaque")
local copy = roof:Instantiate()
copy.position = v(50, 0, 0)
driver.wait()
local function queue(object) return object:GetComponent("Renderer").sharedMaterial.renderQueue end
assert(queue(roof) == 3000 and queue(copy) == 2000, "so do its copies")
copy:Destroy()
roof.position = v(0, 0, -3)   -- beyond the follow distance of 6
driver.wait(10)
view.shows(0, 0, { red, 0, 0 })
roof.position = v(0, 0, -7)
driver.wait(10)
roof:Destroy()
behind:Destroy()

local leaves = thing(3, "leaves", 9, v(0, 0, -7))
local green = paint(leaves, "Lit", 0, 1, 0)
green:EnableKeyword("_ALPHATEST_ON")
green.renderQueue = 2450
leaves:AddComponent("CameraCoverTransparent")
driver.wait(10)
assert(green.renderQueue == 3000 and not green:IsKeywordEnabled("_ALPHATEST_ON"))
leaves.position = v(0, 0, -3)
driver.wait(10)
assert(green.renderQueue == 2450 and green:IsKeywordEnabled("_ALPHATEST_ON"), "cut out again")
leaves:Destroy()
driver.wait(10)

-- A ball of radius 1.5; its rim is read at 1.4.
local house = GameObject.New("house")
local ball = thing(0, "ball", 14, v(0, 0, 0))
ball.transform:SetParent(house.transform)
ball.localScale = v(3, 3, 3)
local material = paint(ball, "Lit", 0, 0, 0)
ball:AddComponent("CameraCoverOutline")
driver.wait(11)
view.shows(1.4, 0, view.black)
driver.mouse(0, false, 400, 200)
driver.wait(10)
assert(view.at(1.4, 0) > 80 and view.at(0.7, 0) < 30)
driver.mouse(0, false, 0, 0)
driver.wait(10)
view.shows(1.4, 0, view.black)

UtilsForLua.PlayerBuildCreateEffect(ball, true)
for step, quarters in ipairs({ 1, 2, 3, 4, 5, 6, 7, 8, 7, 6, 5, 4, 3, 2, 1, 0.04, 1.04 }) do
    driver.wait()
    assert(math.abs(material:GetFloat("_RimLightPow") - quarters / 4) < 1e-4, step)
end
assert(view.at(0.7, 0) > 100, "a low power makes the rim wide")
UtilsForLua.PlayerBuildCreateEffect(ball, false)
UtilsForLua.PlayerBuildCreateEffect(house, true)
driver.wait()
view.shows(1.4, 0, view.black)
assert(material:GetFloat("_RimLightPow") == 2)
u.logged()
