-- Clip events reach a script's table; the blend settings, and the two tools that try them.
--! options --lua @DRIVE@/animation/lua --size 320x180
local dummy = require("dummy")
local near = dummy.Near
local object, actions = dummy.New()
local events = object:GetComponent("AnimEvent")
assert(select(2, pcall(events.SetMsgTable, events, 1, {})):find("SetMsgTable #2 must be a table", 1, true))
assert(select(2, pcall(events.SetMsgTable, events, {})):find("SetMsgTable #3 must be a table", 1, true))

local heard, handlers = {}, {}
function handlers.Event_Common(instance, value) instance[#instance + 1] = value end
handlers.Event_Common_Int = handlers.Event_Common
events:SetMsgTable(setmetatable({}, { __index = handlers }), heard)
driver.wait()
actions:PlayAnimation("@raise")
driver.wait(20)
assert(#heard == 1)
driver.wait(120)
assert(#heard == 2 and heard[1] == "up" and heard[2] == 7)

-- The button of the first setting fades to its action in half of that clip.
local settings = object:GetComponent("AnimationBlendSetting")
near(settings:GetBlendValueByName("walk"), 0.03, 1e-6)
actions:PlayAnimation("idle")
object:AddComponent("AdjustAnimationBlend")
for _, y in ipairs({ 110, 130 }) do
    assert(actions:GetCurrActionName() == "idle")
    driver.mouse(0, true, 290, y)
    driver.wait()
    driver.mouse(0, false, 290, y)
    driver.wait(15)
end
near(dummy.Angle(object, "arm_r"), 45)

local tool = object:AddComponent("AnimationBlendComponentInEditor")
driver.log()
assert(not tool:SetAnimation("swing", "lost") and driver.log()[1].kind == "Error")
assert(tool:SetAnimation("idle", "@raise"))
tool:PlayAnimation(true, 0.25, 0)
tool:PlayAnimation(false, 0, 1)
tool:UpdateAnimator(0.5)
near(dummy.Angle(object, "arm_r"), (40 + 90) / 2)

-- Both events are passed in one step, and the first destroys the model.
function handlers.Event_Common() object:DestroyImmediate() end
local count = #heard
tool:PlayAnimation(false, 0, 0)
tool:UpdateAnimator(1)
assert(object.isnil and #heard == count)

-- The simple player, as scripts see it.
local prop = GameObject.New("prop")
GameObject.New("arm_r").parent = prop
local animation = prop:AddComponent("Animation")
animation:AddClip(dummy.Load("swing"), "swing")
assert(animation:State("fly") == nil and not animation:Play("") and animation:Play("swing"))
GameUtil.SetAnimationNormalSpeed(animation, "swing", 2)
GameUtil.SetAnimationNormalSpeed(animation, "fly", 3)
driver.wait(30)
near(animation:State("swing").time, 1)
near(dummy.Angle(prop, "arm_r"), 40)
for _, name in ipairs({ "SetAnimationNormalSpeed", "GetAnimationNameIndex", "ChangeDisplayState" }) do
    assert(select(2, pcall(GameUtil[name], {}, 1, 1)):find("Lua traceback:", 1, true))
end
