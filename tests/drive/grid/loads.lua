-- Every load answers as a first one does, and nothing piles up.
local map = require("territories")
map.Spawn("terrain")
map.Logged()

local function checkUsual()
    assert(#GameUtil.VMRGetPathPosList(map.Center(0, 0), map.Center(0, 7)) == 1, "nothing is blocked any more")
    GameUtil.VMRSetTerritoryWalkable(3, false)
    assert(#GameUtil.VMRGetPathPosList(map.Center(0, 0), map.Center(0, 7)) > 1)
    GameUtil.VMRSetTerritoryToCamp(4, 1)
    GameUtil.VMRSwitchEnable(true)
    driver.wait()
    map.Shows(2, 6, { 0, 0, 0 })
    GameUtil.VMRSwitchTerritoryShowState(true)
    driver.wait()
    map.Shows(2, 6, { 77, 0, 0 })
    map.Shows(2, 7, { 0, 0, 0 })
end

map.Load(map.usual)
checkUsual()
for _, other in ipairs({ { "0123", "0123" }, { "00", "11", "00", "11" }, { "00", "00" },
        { "44444444", "33333333", "22222222", "11111111", "00000000", "00000000", "00000000", "00000000" } }) do
    for _, enabled in ipairs({ true, false }) do
        GameUtil.VMRSwitchEnable(enabled)
        map.Load(other)
        assert(GameUtil.VMRGetTerritoryID({ x = 1000 + 625 / (1.5 * #other[1] + 0.5), y = 0, z = 840 }) == tonumber(other[1]:sub(1, 1)))
        assert(GameUtil.VMRGetPathPosList({ x = 1100, y = 0, z = 400 }, { x = 1500, y = 0, z = 400 }))
        GameUtil.VMRSetTerritoryWalkable(0, false)
        driver.wait()
        map.Load(map.usual)
        checkUsual()
    end
end

local function round(n)
    GameUtil.VMRCampInitColor(1, n % 97 / 97, 0, 0, 1)
    GameUtil.VMRSetTerritoryToCamp(2, 1)
    GameUtil.VMRSetTerritoryWalkable(3, n % 2 == 0)
    GameUtil.VMRBlinkAllTerritoryExceptCampNeutral(0.02, 1)
    driver.wait(4)
end
local function census() return driver.objects("GameObject") .. " " .. driver.objects("Mesh") .. " " .. driver.objects("Material") end
round(2)
local first = census()
for n = 3, 1000 do round(n) end
assert(census() == first, census() .. " after " .. first)
assert(map.Logged() == "")
