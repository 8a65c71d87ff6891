-- The minimap shows the camps' tints, and one outline round all that a camp holds together.
local map = require("territories")
map.Spawn("terrain")
local data, heights = Terrain.active.terrainData, {}
for i = 0, 65 * 65 - 1 do heights[i + 1] = 0.5 + 0.5 * math.sin(i % 65 / 3) end
data.heights = heights
map.Load(map.usual)

-- It lies over the world map, whose colours are hidden, at the same size.
local canvas = GameObject.New("canvas")
canvas:AddComponent("Canvas")
local object = GameObject.New("minimap")
object.parent = canvas
object.localPosition = { x = 0, y = 0, z = 0 }
local minimap = object:AddComponent("VMRSurfaceUIPlugin")
minimap:CreateColoredSurfaceForMap()
minimap:CreateColoredSurfaceForMap()
assert(object.childCount == 5 and math.abs(minimap.scaleSize.y - 850) < 0.01)
driver.resize(1250, 1700)
minimap:SetScale({ x = 1250, y = 1700, z = 1 })
function map.At(point) return driver.pixel(math.floor((point.x - 1000) * 2), math.floor(point.z * 2)) end
map.eye:SetActive(false)
map.Logged()

for territory, camp in pairs({ 1, 1, 0, 2 }) do
    minimap:UpdateSurfaceColor(territory, camp)
    GameUtil.VMRSetTerritoryToCamp_InMiniMap(territory, camp)
end
minimap:UpdateSurfaceColor(99, 1)
driver.wait()
map.Shows(2, 1, { 102, 0, 0 })
map.Shows(2, 5, { 0, 0, 102 })
map.Shows(2, 4, { 0, 0, 0 })

local function brightest(channel, from, to)
    local most = 0
    for x = from, to, 0.5 do most = math.max(most, (select(channel, map.At({ x = x, z = 325 })))) end
    return most
end
assert(brightest(1, 1300, 1330) == 255 and brightest(3, 1370, 1400) == 255, "outlines")
assert(brightest(1, 1140, 1190) < 110, "none between two territories of one camp")
assert(object:FindChild("territoryFrontiersLine").childCount == 2)

minimap:UpdateSurfaceColor(1, 0)
GameUtil.VMRSetTerritoryToCamp_InMiniMap(4, 7)
driver.wait()
map.Shows(2, 1, { 0, 0, 0 })
assert(brightest(2, 1370, 1400) == 255, "a camp without a colour is white")
assert(map.Logged():find("^SetTerritoryToCamp_InMiniMap 传入了一个不存在的campID.*campID = 7$"))

object:DestroyImmediate()
GameUtil.VMRSetTerritoryToCamp_InMiniMap(4, 1)
driver.wait()
assert(map.Logged() == "")
