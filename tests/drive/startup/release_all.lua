-- The frame in which everything is released still has its late step; it is the last that reaches the scripts.
local calls = {}
function TickGame() calls[#calls + 1] = "tick" end
function LateTickGame() calls[#calls + 1] = "late" end
function OnScreenSizeChange() calls[#calls + 1] = "size" end
GameUtil.AddGlobalTimer(0, false, function() calls[#calls + 1] = "timer" end)

GameUtil.ReleaseAll()
assert(driver.started(), "nothing happens before the next frame")
driver.resize(640, 360)
driver.wait(3)
assert(table.concat(calls, " ") == "late", table.concat(calls, " "))
assert(not driver.started() and driver.objects("EntryPoint") == 0)
assert(not pcall(GameUtil.AddGlobalTimer, 1, true, print))
assert(GameUtil.GetTotalTimerCount() == 0)
