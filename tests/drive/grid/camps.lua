-- Camps colour the ground, blocked ground has a rim, and ways lead round it.
--! case on a terrain: --set UserName=terrain
--! case on a mesh: --set UserName=mesh
local map = require("territories")
local nothing = { 0, 0, 0 }
local kind = os.getenv("CLIENT"):match("UserName=(%a+)")
map.Spawn(kind)
map.Logged()
map.Load(map.usual)
assert(GameUtil.VMRGetTerritoryID(map.Center(2, 3)) == 2 and GameUtil.VMRGetTerritoryID(map.Center(7, 7)) == 0, "at once")
assert(GameUtil.VMRGetTerritoryID({ x = 990, y = 0, z = 400 }) == -1 and not GameUtil.VMRIsTouchCell({ x = 1005, y = 0, z = 5 }))

GameUtil.VMRSetTerritoryToCamp(1, 1)
GameUtil.VMRSetTerritoryToCamp(2, 2)
GameUtil.VMRSetTerritoryToCamp(0, 1)
driver.wait()
map.Shows(2, 0, nothing)
GameUtil.VMRSwitchTerritoryShowState(true)
driver.wait()
map.Shows(2, 1, { 77, 0, 0 })
map.Shows(2, 2, { 0, 0, 77 })
map.Shows(2, 5, nothing)
map.Shows(7, 0, nothing)

if kind == "mesh" then   -- low things stand out of the colours, also from afar
    local slab = GameObject.CreatePrimitive(3)
    slab.position, slab.localScale = map.Center(2, 1), { x = 20, y = 2, z = 20 }
    driver.wait()
    local r, g = map.At(slab.position)
    assert(r < g)
    slab:Destroy()
end

-- A wall: grey, with a band that is strongest inside it. Its right side at z = 333 lies at x = 1383.
GameUtil.VMRSetTerritoryWalkable(3, false)
driver.wait()
map.Shows(2, 4, { 38, 38, 38 })
local function redAt(x) return (map.At({ x = x, z = 325 })) end
assert(redAt(1381) > redAt(1388) and redAt(1388) > redAt(1394) and redAt(1394) > 0 and redAt(1405) == 0)
assert(not GameUtil.VMRNowTouchCellIsCanCross(map.Center(2, 4)) and GameUtil.VMRNowTouchCellIsCanCross(map.Center(2, 3)))

local goal = { x = 1505, y = 7, z = 110 }
local way = GameUtil.VMRGetPathPosList(map.Center(0, 0), goal)
assert(#way >= 2 and #way <= 4 and way[#way].x == 1505 and way[#way].y == 7)
assert(math.max(way[1].z, way[2].z) >= 650, "round the top")
assert(#GameUtil.VMRGetPathPosList(goal, goal) == 1)
assert(select("#", GameUtil.VMRGetPathPosList(goal, map.Center(2, 4))) == 0)
assert(select("#", GameUtil.VMRGetPathPosList(map.Center(2, 4), goal)) == 0)

-- A blink runs to the full colour and back, and shows hidden colours for its time.
GameUtil.VMRSwitchTerritoryShowState(false)
GameUtil.VMRBlinkAllTerritoryExceptCampNeutral(1, 2)
driver.wait(30)
map.Shows(2, 1, { 255, 0, 0 })
map.Shows(2, 4, { 128, 128, 128 })
map.Shows(2, 5, nothing)
driver.wait(30)
map.Shows(2, 1, { 77, 0, 0 })
driver.wait(65)
map.Shows(2, 1, nothing)
GameUtil.VMRSwitchTerritoryShowState(true)

-- As camp 1 sees it, from the next recolouring on.
GameUtil.VMRSetHostCamp(1)
GameUtil.VMRSetHostCamp(-1)
GameUtil.VMRSetRegionPartCampInfo(1, 1, 2)
GameUtil.SetRegionPartOtherCfg({ 1, 4 }, Color.Color(0, 1, 0, 1), Color.Color(0, 1, 1, 1), Color.Color(1, 1, 1, 0.5), nil)
driver.wait()
map.Shows(2, 1, { 77, 0, 0 })
GameUtil.VMRSetTerritoryToCamp(1, 1)
driver.wait()
map.Shows(2, 1, { 0, 255, 0 })
map.Shows(2, 2, { 0, 255, 255 })
map.Shows(2, 5, { 128, 128, 128 })
map.Shows(7, 0, nothing)

-- A blink doesn't use up the recolouring of its frame, and it ends while the map is switched off too.
GameUtil.VMRSetTerritoryToCamp(1, 1)
GameUtil.VMRBlinkAllTerritoryExceptCampNeutral(0.1, 1)
GameUtil.VMRSetRegionPartCampInfo(1, 2, 1)
driver.wait(10)
map.Shows(2, 1, { 0, 255, 255 })
GameUtil.VMRBlinkAllTerritoryExceptCampNeutral(0.1, 1)
GameUtil.VMRSwitchTerritoryShowState(false)
GameUtil.VMRSwitchEnable(false)
driver.wait(10)
GameUtil.VMRSwitchEnable(true)
driver.wait()
map.Shows(2, 1, nothing)

GameUtil.VMRSwitchDebugMode(true)
driver.wait()
local cube = Scene.Find("vmr_show_cancross_cube 20")
local size = cube.lossyScale
assert(math.abs(cube.position.x - 1350) + math.abs(cube.position.y - 3) + math.abs(size.x - 3) + math.abs(size.y - 3) < 0.1)
assert(Scene.Find("vmr_show_cancross_cube 0").position.y < -9)
GameUtil.VMRSwitchDebugMode(false)
driver.wait()
assert(cube.isnil)
assert(map.Logged() == "")
