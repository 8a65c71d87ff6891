-- Arcs, fences, scenery that plays, and a model's level of detail. Frames last 1/8 s.
local u, view, paint = require("units"), require("flat_view"), require("paint")
local v = u.v

local arc = GameObject.New("arc")
local line, drawer = arc:AddComponent("LineRenderer"), arc:AddComponent("GameLogicDrawLine")
line.startWidth, line.endWidth = 0.2, 0.2
driver.wait()
drawer:SetData(10, 4.9, v(2, 0.5, 0), v(-2, 0, 0), 0.25, 1)
driver.wait()
for i, y in ipairs({ 0, 0.85, 1.2, 1.05, 0.4 }) do u.near(line.positions[i], i - 3, y, 0) end
drawer:SetData(0, 4, v(2, 0.5, 0), v(-2, 0, 0), 0.25, 1)
driver.wait()
u.near(line.positions[3], 0, 1.2, 0)
for progress, count in pairs({ [0.5] = 25, [-1] = 0, [0.99] = 50, [1] = 51 }) do
    drawer:SetData(10, 50, v(2, 0, 0), v(-2, 0, 0), 0.25, progress)
    driver.wait()
    assert(#line.positions == count)
end

-- A fence is closed, and seen from both sides: here two walls lie behind each other.
local fence = GameObject.New("fence")
u.raises("Lua traceback:", GameUtil.CreateFencingMesh, fence, {})
local renderer = fence:AddComponent("MeshRenderer")
local model = GameObject.CreatePrimitive(3)
model.position = v(50, 0, 0)
local tint = paint(model, "Tinted", 1, 1, 1)
tint:SetColor("_MainColor", Color.Color(0, 1, 0, 0.5))
renderer.sharedMaterial, line.sharedMaterial = tint, tint
GameUtil.CreateFencingMesh(fence, { v(2.5, -0.5, 0), v(3.5, -0.5, 0) })
drawer:SetData(10, 50, v(2, 0, 0), v(-2, 0, 0), 0.25, 1)
drawer:ChangeMatColor(1, 0, 0, 1)
driver.wait()
view.shows(0, 1, { 255, 0, 0 })
for y, green in pairs({ [-1.6] = 0, [-1.4] = 191, [1.4] = 191, [1.6] = 0 }) do view.shows(3, y, { 0, green, 0 }) end
GameUtil.CreateFencingMesh(fence, { v(0, 0, 0), v(3, 9, 4), v(3, 0, 9) })
GameUtil.CreateFencingMesh(fence, { v(0, 0, 0) })
local mesh = renderer.sharedMesh
assert(table.concat(mesh.subMeshes[1].indices, "") == "012132234354450510")
assert(mesh.uv[6].x == 2 and mesh.uv[6].y == 1)

-- A gate that plays for 1 s, when the host comes within 3 units.
local function gate(isPlayOnce)
    local object = GameUtil.SyncLoad("scenery/gate.prefab.z3kext"):Instantiate()
    object:GetComponent("MapAnimTriggle").isPlayOnce = isPlayOnce
    return object, object:FindDirect("leaf")
end
local again, leaf = gate(false)
local once = gate(true)
driver.wait(2)
local host = GameObject.New("HostPlayer")
host.position = v(3.1, 0, 0)
driver.wait(2)
assert(not leaf.activeSelf)
host.position = v(3, 99, 0)
driver.wait(4)
assert(leaf.activeSelf and leaf.localPosition.x == 0.5 and not once.isnil)
driver.wait(6)
assert(not leaf.activeSelf and once.isnil)
driver.wait(6)
assert(not leaf.activeSelf, "cooling for 2 s")
driver.wait(3)
assert(leaf.activeSelf and leaf.localPosition.x <= 0.25)

local group, level = model:AddComponent("LodGroup"), LodLevel.LodLevel()
u.raises("SetSceneLod", GameUtil.SetSceneLod, model)
u.raises("AddSceneLod: param 1 must be GameObject Class", GameUtil.SetSceneLod, 1)
level.height, level.renderers = 0.25, { renderer, line }
group.levels, model.localScale = { level, level }, v(2, 1, 1)
GameUtil.SetSceneLod(model)
assert(#group.levels == 1 and group.levels[1].height == 0.5 and #group.levels[1].renderers == 1)
u.logged()
