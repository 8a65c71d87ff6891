-- A hidden river parts a territory. Both its banks have the camp's colour, and the whole has a rim while it is blocked.
local map = require("territories")
map.Spawn("terrain")
Scene.Find("Velmorant"):GetComponent("Velmorant")._cellsMinimumAltitude = 20
local heights = {}
for i = 0, 65 * 65 - 1 do heights[i + 1] = math.abs(math.floor(i / 65) * 850 / 64 - 400) < 60 and 0.2 or 0.6 end
Terrain.active.terrainData.heights = heights
map.Load({ "00000000", "00111000", "01111100", "11111110", "11111110", "01111100", "00111000", "00000000" })
GameUtil.VMRSetTerritoryToCamp(1, 1)
GameUtil.VMRSwitchTerritoryShowState(true)
driver.wait()
map.Shows(5, 3, { 77, 0, 0 })
map.Shows(1, 3, { 77, 0, 0 })

GameUtil.VMRSetTerritoryToCamp(1, 0)
GameUtil.VMRSetTerritoryWalkable(1, false)
driver.wait()
for _, z in ipairs({ 600, 200 }) do
    local reddest = 0
    for x = 1000, 1624, 2 do reddest = math.max(reddest, (map.At({ x = x, z = z }))) end
    assert(reddest > 200, z)
end
