-- Wrong calls get their message or a neutral answer, and the frame goes on.
local map = require("territories")
local function logs(pattern, call, ...)
    map.Logged()
    call(...)
    local text = map.Logged()
    if not text:find(pattern) then error(pattern .. " expected, found " .. text, 2) end
end

logs("^InitVMR: 找不到VMR组件，请检查资源。$", GameUtil.InitVMR, 8, 8, 3)
logs("^On NotifyDataIsInit VMR系统并不存在！$", GameUtil.VMRNotifyDataIsInit)
assert(GameUtil.VMRGetTerritoryID(map.Center(1, 1)) == -1)
GameObject.New("spawner"):AddComponent("VMRSingleTerrainSpawner")
logs("^VMRSingleTerrainSpawner 找不到对应生成的Terrain", driver.wait)

-- Without a terrain the grid lies where its object is.
local grid = Resources.Load("Prefabs/Velmorant"):Instantiate()
grid.position, grid.eulerAngles, grid.localScale = { x = 1312.5, y = 0, z = 425 }, { x = 90, y = 0, z = 0 }, { x = 625, y = 850, z = 1 }
GameUtil.InitVMR(8, 8, 5)
GameUtil.VMRCellInitTerritory(0, 5)
logs("^$", GameUtil.VMRSetTerritoryToCamp, 1, 9)
logs("^On NotifyDataIsInit 存在一个非法的领土ID 5, 5$", GameUtil.VMRNotifyDataIsInit)
map.Load({ "00000000", "00000000", "11224440", "11224440", "11224440", "11224440", "11224440", "11224440" })
logs("^SetTerritoryToCamp 传入了一个不存在的campID.*campID = 9$", GameUtil.VMRSetTerritoryToCamp, 1, 9)
logs("原因为使用了一块不拥有任何Cell的地块，请检查逻辑，当前地块ID = 3，campID = 1$", GameUtil.VMRSetTerritoryToCamp, 3, 1)
logs("范围为0 ~ 4，当前地块ID = 5，campID = 1$", GameUtil.VMRSetTerritoryToCamp, 5, 1)
logs("^SetRegionPartCampInfo中找不到对应的campID 9，", GameUtil.VMRSetRegionPartCampInfo, 9, 1, 2)
logs("^$", GameUtil.SetRegionPartOtherCfg, 17, nil, nil, nil, nil)
GameUtil.VMRSetTerritoryToCamp(2, 2)
GameUtil.VMRSwitchTerritoryShowState(true)
driver.wait()
map.Shows(2, 2, { 0, 0, 77 })
logs("^VMR: 生成单例Terrain的时候发现了事先存在的VMR", map.Spawn, "terrain")

-- Any calls in any order, while things come and go.
local fuzz = require("fuzz")
local numbers = { 0, 1, 2, 3, 4, 9, -1, 63, 64, 2 ^ 31 - 1, -2 ^ 31, 1e30, 0 / 0, 0.5 }
local function number() return fuzz.pick(numbers) end
local function point() return fuzz.random(4) > 1 and map.Center(fuzz.random(8) - 1, fuzz.random(8) - 1) or { x = number(), y = number(), z = number() } end
local minimap = GameObject.New("minimap"):AddComponent("VMRSurfaceUIPlugin")
local deeds = {
    function() GameUtil.InitVMR(fuzz.random(11) - 2, fuzz.random(11) - 2, number()) end,
    function() map.Load(map.usual) end,
    function() GameUtil.VMRGetPathPosList(point(), point()) end,
    function() GameUtil.VMRSwitchEnable(fuzz.random(3) > 1) end,
    function() minimap:CreateColoredSurfaceForMap() end,
    function() minimap:UpdateSurfaceColor(number(), number()) end,
    function() minimap:DrawTerritoryFrontiers() end,
    function() driver.wait() end,
    function()
        if grid.isnil then grid = Resources.Load("Prefabs/Velmorant"):Instantiate()
        elseif fuzz.random(4) == 1 then grid:DestroyImmediate() end
    end,
}
for name in ("CellInitTerritory CampInitColor NotifyDataIsInit SetTerritoryToCamp SetTerritoryToCamp_InMiniMap SetHostCamp " ..
        "SetTerritoryWalkable BlinkAllTerritoryExceptCampNeutral SwitchDebugMode SetRegionPartCampInfo"):gmatch("%S+") do
    deeds[#deeds + 1] = function() GameUtil["VMR" .. name](number(), number(), number(), number(), number()) end
end
for _ = 1, fuzz.rounds(4000) do fuzz.pick(deeds)() end
for _, entry in ipairs(driver.log()) do assert(entry.kind ~= "Exception", entry.text) end

-- On rough ground a surface has too many points, and a script that hears of it may end the grid.
GameUtil.VMRSwitchEnable(true)
if not grid.isnil then grid:DestroyImmediate() end
Scene.Find("VMRSingleTerrain").parent.gameObject:DestroyImmediate()
map.Spawn("terrain")
local data, heights = Scene.Find("VMRSingleTerrain"):GetComponent("Terrain").terrainData, {}
for i = 1, 513 * 513 do heights[i] = fuzz.random(100) / 100 end
data.resolution = 513
data.heights = heights
local told = false
function OnOzmicLog(_, text)
    if not told and text:find("number of adaptation points exceeded", 1, true) then
        told = true
        Scene.Find("Velmorant"):DestroyImmediate()
    end
end
map.Load({ "00000000", "00000000", "00000000", "00000000", "00000000", "00000000", "00000000", "00000001" })
driver.wait(2)
assert(told and not Scene.Find("Velmorant"))
