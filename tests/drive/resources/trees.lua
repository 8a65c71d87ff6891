-- Trees of bundles: wall and door both need the mesh "square" and the material "paint", which needs the picture "red".
--! options --lua @DRIVE@/resources/lua
local loads = require("loads")
local same, ask, told, path = loads.same, loads.ask, loads.told, loads.path

-- Overlapping requests share their files. The first to end leaves open what the others need, the last closes all.
local wall, openMeanwhile
GameUtil.AsyncLoad("Models\\Wall.prefab.z3kext", function(asset) wall, openMeanwhile = asset, loads.open() end)
ask("wall")
ask("door")
assert(GameUtil.SyncLoad(path("wall")) == nil, "it is in flight")
same(told(), "")
same(told(10), "wall door")
same(loads.read(), "door paint red square wall")
same(openMeanwhile, "door paint red square wall")
same(loads.open(), "")

-- All of it has arrived, and outlives its bundles.
driver.resize(32, 32)
local eye = GameObject.New("camera")
eye.position = _Vector3Ctor_(0, 0, -2)
eye:AddComponent("Camera")
local copy = wall:Instantiate()
loads.sweep()
local red, green = driver.pixel(16, 16)
assert(red == 255 and green == 0)

-- What is alive is answered inside the call; the door, which nobody held, is gone.
ask("wall")
ask("paint")
ask("door")
same(told(), "wall paint")
same(told(10), "door")
same(loads.read(), "door paint square")   -- a material is handed its living picture
local function meshOf(template) return template:GetComponent("MeshRenderer").sharedMesh end
assert(meshOf(GameUtil.SyncLoad(path("door"))) == meshOf(wall), "they share the living mesh")

-- A material that has lost its picture is loaded again.
GameUtil.SyncLoad(path("red")):DestroyImmediate()
assert(GameUtil.SyncLoad(path("paint")).values[1].texture.width == 1)
same(loads.read(), "paint red")
same(GameUtil.getTextureAssetCacheCount(), 1)
copy:DestroyImmediate()
wall = nil
loads.sweep()
same(GameUtil.getTextureAssetCacheCount(), 0)

-- Without clean-up the bundles stay, until a request with it comes.
assert(GameUtil.SyncLoad(path("wall"), false))
ask("door", false)
same(told(10), "door")
same(loads.read(), "door paint red square wall")
same(loads.open(), "door paint red square wall")
ask("wall")
same(told(), "wall")
same(loads.open(), "door")

-- Options keep a bundle, but not what lies below it.
GameUtil.ClearResourceCache()
ask("statue")
ask("tent")
same(told(10), "statue tent")
same(loads.open(), "delayed kept")
GameUtil.ReleaseDelayedResource()
same(loads.open(), "kept")
loads.sweep()
ask("kept")
same(told(), "kept")
GameUtil.ClearResourceCache()
same(loads.open(), "")

-- Emptying the cache at any moment of a load loses no callback, no part of the asset, and no count.
for frames = 0, 4 do
    local mesh
    GameUtil.AsyncLoad(path("wall"), function(asset)
        local renderer = asset:GetComponent("MeshRenderer")
        mesh = renderer.sharedMaterial.values[1].texture and renderer.sharedMesh
        GameUtil.ClearResourceCache()
    end)
    ask("door")
    for _ = 1, frames do driver.wait() end
    GameUtil.ClearResourceCache()
    same(told(10), "door")
    assert(mesh)
    same(loads.open(), "")
    loads.sweep()
end

-- A sweep waits for loads in flight, and loads for a sweep.
local order = {}
GameUtil.AsyncLoad(path("wall"), function() order[#order + 1] = "wall" end)
GameUtil.UnloadUnusedAssets(function() order[#order + 1] = "swept" end)
driver.wait(10)
GameUtil.UnloadUnusedAssets(function() order[#order + 1] = "swept" end)
GameUtil.AsyncLoad(path("tent"), function() order[#order + 1] = "tent" end, true, true, true)
driver.wait(10)
same(table.concat(order, " "), "wall swept swept tent")

-- A failed dependency doesn't stop its parent; a failed callback doesn't stop the next.
GameUtil.ClearResourceCache()
GameUtil.DeleteFile(EntryPoint.AssetsPath .. "/" .. path("red"))
function FormatFunctionInfo() return "the callback" end
GameUtil.AsyncLoad(path("wall"), function() error("clumsy") end)
ask("wall")
ask("none")
same(told(10), "nil wall")
local log = loads.logged()
for _, text in ipairs({
    "Failed to load assetbundle file: textures/red.png.z3kext",
    "Failed to resolve dependency when loading models/paint.mat.z3kext",
    "Failed to load texture bundle: textures/red.png.z3kext for material: models/paint.mat.z3kext",
    "LuaAsyncLoadResource failed to load: models/none.prefab.z3kext, cb: the callback",
    "clumsy",
}) do
    assert(log:find(text, 1, true), text)
end
same(loads.open(), "")
loads.sweep()
