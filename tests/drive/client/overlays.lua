-- Texts on top of the picture for developers and testers.
local function isWritten(x, y, width, height)
    for row = y, y + height, 4 do
        for column = x, x + width, 2 do
            if driver.pixel(column, Screen.height - row) == 255 then return true end
        end
    end
    return false
end
local function isRateShown()
    driver.wait()
    return isWritten(480, 10, 150, 25)
end
local function isTimeShown()
    driver.wait()
    return isWritten(400, 40, 430, 25)
end
local function isStatShown()
    driver.wait()
    return isWritten(20, 400, 200, 25)
end

-- The rate takes a second each time, the rest is there at once.
driver.step(0.25)
for _ = 1, 2 do
    GameUtil.ShowFPS(true)
    for _ = 1, 4 do assert(not isRateShown()) end
    assert(isRateShown())
end
GameUtil.ShowFPS(false)
assert(not isRateShown() and math.abs(GameUtil.GetFPS() - 4) < 0.01)

assert(not isTimeShown())
GameUtil.ShowServerTime(true)
assert(isTimeShown())
GameUtil.ShowServerTime(false)
assert(not isTimeShown())

GameUtil.AddStatInfo(20, 400, 400, 50, "early")
assert(not isStatShown())
GameUtil.ShowStat(true)
assert(not isStatShown(), "switching it on empties the list")
GameUtil.AddStatInfo(20, 400, 400, 50, "entities 214")
assert(isStatShown())
GameUtil.RemoveAllStatInfo()
assert(not isStatShown())
