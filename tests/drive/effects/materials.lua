-- What scripts do with levels of detail, flashes and tilt.
local view = require("flat_view")
local function cube(r, g, b, parent)
    local object = GameObject.CreatePrimitive(Primitive.Cube)
    object.transform:SetParent(parent.transform)
    local renderer = object:GetComponent("MeshRenderer")
    renderer.material.shader, renderer.material.color = "Unlit", Color.Color(r, g, b, 1)
    local level = LodLevel.LodLevel()
    level.renderers = { renderer }
    return level
end

local tree = GameObject.New("tree")
tree:AddComponent("LodGroup").levels = { cube(1, 0, 0, tree), cube(0, 1, 0, tree) }
GameUtil.ChangeDisplayState(tree, 1)   -- it has no LodGroupCmp yet
tree:AddComponent("LodGroupCmp")
GameUtil.ChangeDisplayState(tree, 1)   -- before its start
driver.wait()
view.shows(0, 0, { 0, 255, 0 })
GameUtil.ChangeDisplayState(tree, 0)
driver.wait()
view.shows(0, 0, { 255, 0, 0 })

GameUtil.AddTweenShaderEffect(tree)
local effect = tree:GetComponent("TweenShaderEffect")
assert(TweenShaderEffect.Begin_2(tree, 1, 0, 9, 0.5) == effect and TweenShaderEffect.Begin_2(nil, 1, 0, 9, 0.5) == nil)
driver.wait()
assert(effect.enabled)
TweenShaderEffect.Stop(tree, 1)
assert(not effect.enabled)
local isFine, why = pcall(GameUtil.AddTweenShaderEffect, 5)
assert(not isFine and why:find("Lua traceback:"), why)

-- A small tilt moves nothing; a larger one shifts by 100 units a g.
tree:AddComponent("AccelerationMove")
driver.accelerate(0.04, 0, -0.04, 0.1)
driver.wait(30)
assert(tree.position.x == 0 and tree.position.y == 0)
driver.accelerate(0.2, 0, -0.1, 0.1)
driver.wait(30)
assert(math.abs(tree.position.x - 20) < 0.01 and math.abs(tree.position.y + 10) < 0.01)
