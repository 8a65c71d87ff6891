-- A one-shot timer counts until its callback has returned.
local counted
local before = GameUtil.GetTotalTimerCount()
GameUtil.AddGlobalTimer(0, true, function() counted = GameUtil.GetTotalTimerCount() end)
driver.wait(2)
assert(counted == before + 1 and GameUtil.GetTotalTimerCount() == before)
