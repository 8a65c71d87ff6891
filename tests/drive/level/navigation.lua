-- The navigation view, with obstacles that the mouse places and removes.
local u, view = require("units"), require("flat_view")
view.fromAbove()

GameUtil.CreateNavSampler()
local cube = Scene.Find("NavSampler")
cube.position = u.v(0, 0, 100)
local sampler = cube:GetComponent("NavSample")
sampler.ObstaclesSize = u.v(1, 2, 1)
driver.wait()
assert(sampler.Dbgrendermesh:GetTriangleCount() == 0)
u.near(sampler._Bounds.size, 0, 0, 0)
u.near(sampler._Bounds.center, 0, 0, 0)

require("field")
assert(not sampler:LoadBin("maps/none.nav") and not sampler:LoadOB("maps/none.obs"))
driver.log()
assert(sampler:LoadBin("maps/field.nav"))
driver.wait()
assert(math.abs(sampler._Bounds.size.x - 99) < 1)

local walkable = { 85, 113, 114 }   -- the default colour over black
local function holes(left, right)
    view.shows(-2, 0, left and view.black or walkable)
    view.shows(2, 0, right and view.black or walkable)
    view.shows(0, 0, walkable)
end
local function click(button, x, z)
    for _, down in ipairs({ true, false }) do
        driver.mouse(button, down, 400 + 100 * x, 200 + 100 * z)
        driver.wait()
    end
end
holes(false, false)
click(0, -2, 0)
click(0, 2, 0)
holes(true, true)
local file = GameUtil.GetAssetsPath() .. "/maps/field.obs"
sampler:SaveObstacles(file)

click(1, 0, 0)
holes(true, true)
click(1, 2.4, 0.3)
holes(true, false)
sampler:ClearAllTempObstacles()
driver.wait()
holes(false, false)
assert(sampler:LoadOB("maps/field.obs"))
driver.wait()
holes(true, true)
sampler:ClearAllTempObstacles()

-- A ray through two boxes removes the nearer one, though that was placed later.
click(0, 2, 0)
click(0, -2, 0)
view.eye.position = u.v(-12, 1.1, 0)
view.eye.transform:LookAt(u.v(2.2, 0, 0))
click(1, 0, 0)
view.fromAbove()
driver.wait()
holes(false, true)

-- It doesn't flicker against flat ground.
local ground = GameObject.CreatePrimitive(Primitive.Plane)
require("paint")(ground, "Unlit", 0, 0, 0)
view.lens.orthographic = false
view.eye.position, view.eye.eulerAngles = u.v(-2, 10, -13), u.v(37, 0, 0)
driver.wait()
for y = -0.4, 0.4, 0.01 do view.shows(0, y, walkable) end
ground:DestroyImmediate()

sampler.MapAcc = 10
sampler:StartRobot()
local points, heights = sampler.PathMap, {}
for _, point in ipairs(points) do heights[math.floor(point.y + 0.5)] = true end
assert(#points == 100 and heights[0] and heights[5], "the ground and the bridge")
assert(#sampler.RobotList == 0 and sampler.Dbgrendermesh:GetTriangleCount() == 0)
for _, step in ipairs({ 0, -1, 1e-9, 0 / 0 }) do
    sampler.MapAcc = step
    u.raises("MapAcc", sampler.BuildPathMap, sampler)
end

cube:DestroyImmediate()
Scene.Find("Dbg Render Mesh"):DestroyImmediate()
local plain = GameObject.New("view"):AddComponent("NavDebug")
driver.wait()
local renderer = Scene.Find("Dbg Render Mesh"):GetComponent("MeshRenderer")
assert(renderer.sharedMaterial == nil and #renderer.sharedMesh.vertices == 3 * plain.Dbgrendermesh:GetTriangleCount())
assert(plain.Dbgrendermesh:GetTriangleCount() > 0)
u.logged()
