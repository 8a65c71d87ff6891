-- Script timers may do anything to the lists they run in.
local util = GameUtil
local heard = ""
local function say(word) return function(parameter) heard = heard .. word .. tostring(parameter or "") .. " " end end
local function frames(count, expected)
    driver.wait(count)
    assert(heard == expected, heard)
    heard = ""
end
driver.step(0.25)
local before = util.GetTotalTimerCount()

util.AddGlobalTimer(1, true, say("once"))
util.AddGlobalLateTimer(0.5, false, say("late"), 7)
frames(4, "late7 once late7 ")
assert(util.GetTotalTimerCount() == before + 1)

-- The second takes away itself, its neighbours in both lists, and adds one that waits for the next frame.
local first, second, third, late
first = util.AddGlobalTimer(0, false, say("first"))
second = util.AddGlobalTimer(0, false, function()
    say("second")()
    for _, id in ipairs({ first, second, third, late }) do util.RemoveGlobalTimer(id) end
    util.AddGlobalTimer(0, true, say("new"))
end)
third = util.AddGlobalTimer(0, false, say("third"))
late = util.AddGlobalLateTimer(0, false, say("never"))
assert(first ~= second and second ~= third and third ~= late)
frames(1, "first second ")
frames(1, "new late7 ")

-- One that starts itself anew never comes to its end, one that fails doesn't hold up the others.
local slow = util.AddGlobalTimer(0.5, true, say("slow"))
util.AddGlobalTimer(0, false, function() util.ResetGlobalTimer(slow) end)
util.AddGlobalTimer(0, true, function() error("a timer failed") end)
util.AddGlobalTimer(0.75, true, say("done"))
driver.log()
frames(3, "late7 done ")
assert(driver.log()[1].text:find("a timer failed", 1, true))

local count = util.GetTotalTimerCount()
local ok, message = pcall(util.AddGlobalTimer, 1, true, nil, {})
assert(not ok and message:find("AddTimer, cb is wrong", 1, true) and util.GetTotalTimerCount() == count)

-- The report asks a script about each timer, which may end the timers' owner.
local owner = GameObject.New("owner")
owner:AddComponent("ECObjectComponent")
local function wait() end
for _ = 1, 20 do util.AddTimer(owner, 1, false, wait) end
function FormatFunctionInfo(callback)
    if callback == wait then owner:DestroyImmediate() end
    return "a function"
end
assert(select(2, util.GetAllTimerDebugInfo():gsub("owner: \n  id: ", "")) == 1)
