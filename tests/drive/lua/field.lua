-- `require("field")` loads a map to move on: navigation mesh, floor heights, and a collider of the layer "Terrain".
-- Its sources are in tests/field. The ground is flat at height 0, from -50 to 50 along x and z, with
--
--     a wall      x 20 to 21, z -10 to 10, 3 high
--     a bridge    z 20 to 26: a ramp up from x -45, the deck at height 5 from x -35 to -25, a ramp down to x -15.
--                 One can walk through below the deck.
--
-- Nothing nearer than about 0.5 to a wall or an edge is walkable. Returns the collider's object.
assert(os.execute(("cp -r '%s/tests/field/maps' '%s'"):format(os.getenv("BUILD"), GameUtil.GetAssetsPath())) == 0)
assert(RecastMove.mapload_bin("maps/field.nav"))
GameUtil.InitSceneTerrainHeightMap(assert(GameUtil.SyncLoad("maps/field.floor.bytes.z3kext")))
return assert(GameUtil.SyncLoad("maps/field.prefab.z3kext")):Instantiate()
