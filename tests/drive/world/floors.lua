-- Heights on the field: the floor map, and the colliders that decide between its two floors.
local V = _Vector3Ctor_
local function near(found, wanted) assert(math.abs(found - wanted) < 1e-3, found) end
local height = GameUtil.GetNavMeshHeight
require("field")

near(height(V(-30, 0, 23)), 0)
near(height(V(-30, 4, 23)), 5)
near(height(V(-40, 2, 23)), 2.5)
assert(GameUtil.TestIsValidPoint(-40, 0, 23) and GameUtil.TestIsValidPoint(-30, 0, 23))

-- No free point on the way: right at the wall, and over less than a unit.
for _, to in ipairs({ V(30, 0, 1), V(19, 0, 1) }) do
    local _, x, z = GameUtil.CheckLinePointAvailable(V(19.4, 0, 1), to)
    near(x, 19.4)
    near(z, 1)
end

near(GameUtil.GetSupportPlaneHeight(V(-30, 0, 23)), 0)
GameUtil.SetSupportPlaneRaycastMask(256)
assert(GameUtil.GetSupportPlaneRaycastMask() == 256)
near(GameUtil.GetSupportPlaneHeight(V(-30, -44, 23)), 5)   -- from 50 above
near(GameUtil.GetSupportPlaneHeight(V(-30, -46, 23)), 0)

local floors = GameUtil.SyncLoad("maps/field.floor.bytes.z3kext")
local whole = floors.text
floors.text = whole:sub(1, -2)
assert(select(2, pcall(GameUtil.InitSceneTerrainHeightMap, floors)):find("floor-height file", 1, true))
near(height(V(-30, 4, 23)), 5)
floors.text = whole

for _, drop in ipairs({
    GameUtil.ReleaseSceneTerrainHeightMap,
    function() GameUtil.InitSceneTerrainHeightMap(nil) end,
    function() GameUtil.InitSceneTerrainHeightMap(GameObject.New("no text")) end,
}) do
    GameUtil.InitSceneTerrainHeightMap(floors)
    near(height(V(-30, 4, 23)), 5)
    drop()
    near(height(V(-30, 4, 23)), 0)
end

local ladder = GameObject.New("ladder"):AddComponent("DynamicTerrainComponent")
ladder.leftTop = V(1, 2, 3)
ladder:Build()
ladder:Release()
assert(ladder.leftTop.y == 2)
