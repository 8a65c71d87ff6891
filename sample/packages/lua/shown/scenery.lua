-- The island, which the build makes of sample/maps/valley.json. Its template is loaded at once, since all others stand
-- on it; houses, rocks and fences come and go around the host. Deep in the cave nothing outside is drawn.
local streaming = require("streaming")

local scenery = {}   -- `sun` is the object of the light that shines now

local map = "maps/valley/map"
local outdoors   -- one of the renderers that the cave culls
local openAir    -- water, plants, spectators and rain

function scenery.Start()
    local root = GameUtil.SyncLoad(map .. ".prefab.z3kext"):Instantiate()
    root:GetComponent("MapDynLoadSavingData"):UpdateLightMapConfig()
    GameUtil.InitSceneTerrainHeightMap(GameUtil.SyncLoad(map .. ".floor.bytes.z3kext"))
    assert(RecastMove.mapload_bin(map .. ".nav"))
    streaming.Start(root, _Vector3Ctor_(0, 0, 0))

    Scene.FindWithTag("MainCamera"):AddComponent("CullingCamera_Auto")   -- now: it looks for the map's areas
    openAir, scenery.sun = root:FindChild("open air"), root:FindChild("day sun")
    outdoors = Scene.Find("masonry"):GetComponent("MeshRenderer")
end

function scenery.Tick()
    local host = require("shown.walker").host
    if host then streaming.Follow(host.object.position) end
    -- Areas own only the renderers that were there at the start, so all else follows suit by hand.
    streaming.root:SetActive(outdoors.enabled)
    openAir:SetActive(outdoors.enabled)
end

return scenery
