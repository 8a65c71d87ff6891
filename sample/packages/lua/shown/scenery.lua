-- The valley, which the build makes of sample/maps/valley.json. It is loaded at once: all others stand on it.
local scenery = {}

local map = "maps/valley/map"

function scenery.Start()
    GameUtil.SyncLoad(map .. ".prefab.z3kext"):Instantiate()
    GameUtil.InitSceneTerrainHeightMap(GameUtil.SyncLoad(map .. ".floor.bytes.z3kext"))
    assert(RecastMove.mapload_bin(map .. ".nav"))
end

return scenery
