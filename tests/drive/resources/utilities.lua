-- Files, meshes, memory and the object table.
local A = EntryPoint.AssetsPath
local write = require("write_file")
local read = GameUtil.ReadFileAllContent

GameUtil.CreateDirectoryForFile(A .. "/one/two/file")
assert(io.open(A .. "/one/two/file", "w")):close()
write(A .. "/one/two/file", "a\0b")
assert(read("one/two/file") == "a\0b" and read("none") == nil)
assert(select(2, pcall(read)) == "ReadFileAllContent: #1 param must be string")
assert(select(2, pcall(GameUtil.CreateDirectoryForFile)) == "CreateDirectoryForFile: param 1 must be string")
GameUtil.CreateDirectoryForFile(A .. "/one/two/file/below/it")
for _ = 1, 2 do GameUtil.DeleteFile(A .. "/one/two/file") end
assert(not read("one/two/file"))
assert(not GameUtil.HasDebugPath())
GameUtil.CreateDirectoryForFile(A .. "/pck/x")
assert(GameUtil.HasDebugPath())

-- Two squares become one mesh, each at its place.
local square = GameUtil.SyncLoad("models/square.mesh.z3kext")
local left, right = CombineInstance.CombineInstance(), CombineInstance.CombineInstance()
left.mesh, right.mesh = square, square
left:SetTRS(_Vector3Ctor_(-5, 0, 0), Quaternion.identity, _Vector3Ctor_(2, 2, 2))
local place = GameObject.New("place")
place.position = _Vector3Ctor_(5, 0, 0)
right:SetTransform(place.transform)
local target = GameUtil.SyncLoad("models/kept.mesh.z3kext")
GameUtil.CombineMeshes(target, { left, CombineInstance.CombineInstance(), right })
assert(#target.subMeshes == 1 and #target.vertices == 8 and target.vertices[1].x == -7 and target.vertices[5].x == 4)
assert(select(2, pcall(GameUtil.CombineMeshes, place, {})):find("nullobj call"))
assert(select(2, pcall(GameUtil.StaticBatching, nil)):find("Lua traceback:"))

local function bytesOf(file)
    local bytes
    GameUtil.downLoadUrl("file://" .. file, A .. "/copy", function(_, _, _, body) bytes = body end)
    driver.wait(function() return bytes end)
    return bytes
end
write(A .. "/alpha", "\51")
local picture, alpha = bytesOf(os.getenv("DRIVE") .. "/resources/content/textures/red.png"), bytesOf(A .. "/alpha")
local pixel = GameUtil.GenAlphaTexFromJPG(picture, alpha):GetPixel(0, 0)
assert(pixel.r == 1 and math.abs(pixel.a - 0.2) < 0.01)
assert(GameUtil.GenAlphaTexFromJPG(picture, "a text") == nil)
assert(not pcall(GameUtil.GenAlphaTexFromJPG, place, place))

-- Destroyed objects stay in the table until they are cleared out; all others stay then, too.
collectgarbage()
collectgarbage("stop")
local parent, children = GameObject.New("parent"), {}
for i = 1, 20 do
    children[i] = GameObject.New("child")
    children[i].parent = parent
end
parent:DestroyImmediate()
local count = GameUtil.GetObjMapCount()
GameUtil.PrintObjMapTypesInfo()
GameUtil.ClearDirtyObjects()
GameUtil.PrintObjMapTypesInfo()
assert(GameUtil.GetObjMapCount() == count - 20 and place.name == "place" and left.mesh == square)
assert(read("typecount_0.txt"):find("^Total obj count: " .. count .. "\nType: GameObject, count: 21\n"))
assert(read("typecount_1.txt"):find("\nType: GameObject, count: 1\n"))
driver.log()
GameUtil.PrintObjTraceInfo()
assert(driver.log()[1].text == "save to objtracecount_0.txt" and read("objtracecount_0.txt") == "Total Obj Count: 0\n\n\n")
