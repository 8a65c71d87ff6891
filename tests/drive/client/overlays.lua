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
    return isWritten(480, 30, 150, 40)
end
local function isTimeShown()
    driver.wait()
    return isWritten(400, 60, 430, 40)
end
local function isStatShown()
    driver.wait()
    return isWritten(20, 415, 200, 35)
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

-- A label has all the font's letters, goes on below when it is too wide, and is cut off at its lower edge.
local function strokes(x, top, bottom)
    local count, wasInk = 0, false
    for y = top, bottom do
        local isInk = driver.pixel(x, Screen.height - y) > 200
        count, wasInk = count + (isInk and not wasInk and 1 or 0), isInk
    end
    return count
end
GameUtil.AddStatInfo(20, 400, 60, 200, "三二")
GameUtil.AddStatInfo(120, 400, 60, 30, "三二")
driver.wait()
assert(strokes(40, 400, 600) == 5, strokes(40, 400, 600))
assert(strokes(140, 400, 600) == 2, strokes(140, 400, 600))
