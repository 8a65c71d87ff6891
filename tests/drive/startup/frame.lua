-- What the start-up object does in each frame of a started game.
local calls = {}
local function watch(name)
    return function(...) calls[#calls + 1] = table.concat({ name, ... }, " ") end
end
local function expect(text)
    local found = table.concat(calls, ", ")
    calls = {}
    assert(found == text, found)
end
TickGame, LateTickGame = watch("tick"), watch("late")
OnScreenSizeChange = watch("size")
function OnApplicationPause(paused) calls[#calls + 1] = "pause " .. tostring(paused) end

driver.step(0.25)
local timer = GameUtil.AddGlobalTimer(0, false, watch("timer"), "a")
local lateTimer = GameUtil.AddGlobalLateTimer(0, false, watch("timer"), "b")
driver.wait()
expect("timer a, tick 0.25, late 0.25, timer b")
GameUtil.RemoveGlobalTimer(timer)
GameUtil.RemoveGlobalTimer(lateTimer)

-- With ticking off the late step goes on, with the last time that ticked.
GameUtil.EnableTick(false)
driver.step(0.125)
driver.wait()
expect("late 0.25")
GameUtil.EnableTick(true)
driver.wait()
expect("tick 0.125, late 0.125")

driver.resize(640, 360)
driver.wait(2)
expect("size 1280 720 640 360, tick 0.125, late 0.125, tick 0.125, late 0.125")
driver.pause(true)
driver.pause(false)
expect("pause true, pause false")

-- A function that fails or is missing is logged, and the frame goes on.
OnScreenSizeChange, TickGame = function() error("no size") end, nil
driver.log()
driver.resize(320, 180)
driver.wait()
expect("late 0.125")
local log = driver.log()
assert(#log == 3 and log[1].text:find("no size", 1, true) and log[3].text:find("nil value", 1, true))
assert(log[2].text:find("failed to call OnScreenSizeChange: ", 1, true) == 1, log[2].text)
