-- Actions by name, with their fades, positions and end callbacks.
--! options --lua @DRIVE@/animation/lua
local dummy = require("dummy")
local near = dummy.Near
local object, actions = dummy.New()
local function arm() return dummy.Angle(object, "arm_r") end

local calls, alive = "", setmetatable({}, { __mode = "k" })
local function callback(name, more)
    local f = function() calls = calls .. name; if more then more() end end
    alive[f] = name
    return f
end
local function check(called, kept)
    collectgarbage()
    local names = {}
    for _, name in pairs(alive) do names[#names + 1] = name end
    table.sort(names)
    if calls ~= called or table.concat(names) ~= kept then error(calls .. " called, kept " .. table.concat(names), 2) end
    calls = ""
end

-- Before the start a play is only remembered. "swing" turns the arm by 40 degrees a second, in a loop of 2 seconds.
actions:PlayAnimationWithBlend("Swing", 0, 0.5, callback("a"))
assert(actions:GetCurrAniName() == "swing clip" and actions:GetCurrActionName() == "")
assert(actions:GetCurrentClipPosition() == 0)
driver.wait(15)
check("", "")
near(arm(), 50)
near(actions:GetCurrentClipPosition(), 0.5)
near(actions:GetCurrentClipPositionRuntime(), 0.625)

assert(actions:GetAnimationNameByActionName("IDLE") == "idle clip", "the first entry of an action wins")
assert(table.concat(actions:GetAllAnimationNames("swing"), " ") == "swing unswing")
assert(actions:GetAnimationIsLoop("swing") and not actions:GetAnimationIsLoop("@raise"))
assert(actions:GetAnimationTimeLength("swing") == 2 and actions:GetAnimationTimeLength("fly") == -1)
driver.log()
assert(actions:GetAnimationTimeLength("lost") == -1 and driver.log()[1].text == "invalid Animation =lost clip")
actions:GetAnimationData("back").timesPlayed = 5
assert(actions.animations[4].timesPlayed == 5)
assert(dummy.Load("dummy"):GetComponent("ActionComponent").animations[4].timesPlayed == 0, "a copy has its own entries")

-- A fade out of a loop's second lap goes on from where the loop is.
driver.wait(60)
near(arm(), 10)
actions:PlayAnimationWithBlend("@raise", 0.5, 0, callback("b"))
near(arm(), 10)
driver.wait(15)
near(arm(), (20 + 90) / 2)

-- A callback comes with the next play, not at the clip's end; a loop that is asked for again goes on and drops it.
driver.wait(90)
check("", "b")
actions:PlayAnimationWithBlend("swing", 0, 0, callback("c"))
check("b", "c")
driver.wait(30)
actions:PlayAnimationWithBlend("swing", 0, 0)
check("", "c")
actions:PlayAnimationByIndex(2, 0, 0, callback("d"))
check("", "d")
near(actions:GetCurrentClipPositionRuntime(), 0.25)
actions:PlayAnimationWithBlend("fly", 0, 0, callback("e"))
actions:PlayAnimationByIndex(6, 0, 0, callback("f"))
check("", "d")
assert(actions:GetCurrAniName() == "" and actions:GetCurrActionName() == "swing")

-- Backwards at twice the speed; halted; stopped.
actions:PlayAnimation("UnSwing")
driver.wait(15)
near(arm(), 60)
actions:PlayAnimationByClipName("swing clip")
actions:SetCurrentClipPosition(0.25)
driver.wait(10)
near(arm(), 20)
actions:StopAnimation()
assert(actions:GetCurrActionName() == "" and arm() == 0)

-- The bottom layer moves legs only.
actions:SetBottomLayerClip("@raise")
actions:PlayAnimationWithBlend("swing", 0, 0.5, nil, 0.5)
check("d", "")
near(arm(), 40)
near(dummy.Angle(object, "leg"), 15)

-- Shown again, it takes up its clip at the remembered position and speed.
actions:SetSpeed(2)
object:SetActive(false)
object:SetActive(true)
driver.wait(15)
near(arm(), 40)
near(dummy.Angle(object, "leg"), 0)

-- Enabled again at a clip's end, it calls the callback.
actions:PlayAnimationWithBlend("@raise", 0, 0, callback("g"))
actions:SetCurrentClipPosition(1.5)
assert(actions:GetCurrentClipPosition() == 1)
actions.enabled = false
actions.enabled = true
check("g", "")

-- Numbers that are none leave a pose that is one.
for _, bad in ipairs({ 0 / 0, 1 / 0, -1 / 0, 1e38, -1e38 }) do
    for _, action in ipairs({ "swing", "@raise", "unswing" }) do
        actions:PlayAnimationWithBlend(action, bad, bad, nil, bad)
        actions:SetSpeed(bad)
        driver.wait(2)
        near(arm(), 45, 45.1)
    end
end

-- A callback destroys the model in the middle of a play; the callback of that play is released.
actions:PlayAnimationWithBlend("@raise", 0, 0, callback("h", function() object:DestroyImmediate() end))
actions:PlayAnimationWithBlend("swing", 0.2, 0, callback("i"))
driver.wait()
check("h", "")

-- Each model's entries say how its clips repeat, whatever another model has made of the same clip.
local loops, loopActions = dummy.New()
loopActions:PlayAnimationWithBlend("swing", 0, 0)
driver.wait()
local once, onceActions = dummy.New()
for _, entry in ipairs(onceActions.animations) do entry.wrapMode = 1 end
onceActions:PlayAnimationWithBlend("swing", 0, 0)
driver.wait(150)
near(dummy.Angle(once, "arm_r"), 80)
near(dummy.Angle(loops, "arm_r"), 20, 0.8)
loops:DestroyImmediate()
once:DestroyImmediate()

-- Without entries, and without an animator, nothing happens.
driver.log()
local bare = GameObject.New("bare"):AddComponent("ActionComponent")
driver.wait(2)
bare:PlayAnimationWithBlend("idle", 0.2, 0)
bare:SetCurrentClipPosition(0.5)
bare:StopAnimation()
assert(bare:GetCurrentClipPositionRuntime() == 0 and #driver.log() == 0)
