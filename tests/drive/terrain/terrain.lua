-- A terrain out of a map's files, and one that a script makes.
--! options --lua @DRIVE@/image/lua
local studio, units = require("studio"), require("units")
local V, set = studio.V, studio.set
set(studio.eye, { position = V(0, 50, 0), eulerAngles = V(90, 0, 0) })
GameUtil.SetTerrainPixelError(9)
assert(Terrain.active == nil)

local land = GameUtil.SyncLoad("maps/land.prefab.z3kext"):Instantiate()
local map, terrain = land:GetComponent("MapDynLoadSavingData"), Terrain.active
GameUtil.SetTerrainPixelError(12)
assert(terrain.gameObject.name == "hill" and terrain.pixelError == 12 and terrain:SampleHeight(V(5, 0, 0)) == 2)
map:UpdateLightMapConfig()
studio.shows(100, 100, 255, 255, 0)
terrain.lightmap = -1
map:LoadData()
map:SaveMapDynData(land, false, false)
local saved = map.notTerrainDynLoadDatas
assert(#saved == 1 and saved[1].renderer == terrain and saved[1].objectName == "hill" and saved[1].lightmapScaleOffset.z == 0.25)

-- The host walks over the hill.
local host = units.new(-8, 0, 0, true)
GameUtil.AddHPMoveBehavior(host, V(8, 0, 0), 4, false, function() end)
for _ = 1, 28 do
    driver.wait()
    assert(math.abs(host.position.y - 1 - terrain:SampleHeight(host.position)) < 1e-3)
end
assert(host.position.x > 2)

local data = set(TerrainData.TerrainData(), { resolution = 2, size = V(20, 10, 20) })
data.heights = { 0, 1, 0, 1 }
terrain.terrainData = data
units.near(select(2, Physics.RayCastByVec(V(5, 50, 3), V(0, -1, 0), 100, 256)).point, 5, 8.5, 3)
units.raises("4 heights expected, found 3", set, data, { heights = { 0, 1, 0 } })
units.logged()
GameUtil.SyncLoad("maps/short.z3kext")
units.logged("25 heights expected, found 9")
data:Destroy()
studio.shows(100, 100, 0, 0, 0)
assert(not Physics.RayCastByVec(V(5, 50, 3), V(0, -1, 0), 100, 256))
