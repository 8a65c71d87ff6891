-- What scripts write into a mesh is drawn, and nothing that they take out of it.
driver.resize(64, 64)
local eye = GameObject.New("camera")
eye.position = _Vector3Ctor_(0, 0, -2)
local camera = eye:AddComponent("Camera")
camera.clear = 2   -- with a colour: black
local renderer = GameObject.CreatePrimitive(Primitive.Cube):GetComponent("MeshRenderer")
local function isSeen()
    driver.wait()
    return driver.pixel(32, 32) > 0
end
assert(isSeen())

local mesh, material = renderer.sharedMesh, renderer.sharedMaterial
local vertices, parts = mesh.vertices, mesh.subMeshes
mesh.subMeshes = {}
assert(not isSeen())
mesh.subMeshes = { parts[1], parts[1], parts[1] }
renderer.sharedMaterials = { material, material, material }
assert(isSeen())
mesh.vertices = {}
assert(not isSeen())
mesh.vertices = vertices
assert(isSeen())

-- A sky is drawn on the same cube, and may find it empty.
camera.clear = 1
camera.sky = material
mesh.subMeshes = {}
driver.wait()
driver.pixel(32, 32)
