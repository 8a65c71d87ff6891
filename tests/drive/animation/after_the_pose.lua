-- The head follows its target, and a model the slope under it.
--! options --lua @DRIVE@/animation/lua
local dummy = require("dummy")
local near = dummy.Near
local object = dummy.New()
local look = object:GetComponent("HeadLookController")
local function turn(bone)
    local angles = object:FindChild(bone).eulerAngles
    return (angles.y + 180) % 360 - 180, (angles.x + 180) % 360 - 180
end

local target = GameObject.New("target")
look.target = target.transform
-- Where the target is, and how far the head turns: yaw, and pitch downwards.
for _, case in ipairs({ { 0, 0, 0, 0 }, { 20, 0, 12, 0 }, { -160, 0, -80, 0 }, { 0 / 0, 0, 0, 0 }, { 90, 20, 60, 12 },
    { 90, 0, 60, 0 } }) do
    local yaw, pitch = math.rad(case[1]), math.rad(case[2])
    target.position = _Vector3Ctor_(1000 * math.sin(yaw) * math.cos(pitch), 5 - 1000 * math.sin(pitch),
        1000 * math.cos(yaw) * math.cos(pitch))
    driver.wait(150)
    local foundYaw, foundPitch = turn("head")
    near(foundYaw, case[3], 0.1)
    near(foundPitch, case[4], 0.1)
end
near(turn("neck"), 30, 0.1)
near(turn("braid"), 0, 0.1)
look.aimStatus = false
driver.wait()
near(turn("head"), 60 * (1 - 10 / 60), 0.1)
look.aimStatus = true
object:FindChild("head"):Destroy()
driver.log()
driver.wait(2)
assert(#driver.log() == 0)

local slope = GameObject.CreatePrimitive(Primitive.Cube)
slope.localScale, slope.eulerAngles = _Vector3Ctor_(10, 0.1, 10), _Vector3Ctor_(-30, 0, 0)
object.parent = GameObject.New("entity")
object:AddComponent("VerticalToGround")
driver.wait(20)
near(object.forward.y, 0)
slope.layer = 8
driver.wait(20)
near(object.forward.y, 0.5)
object.parent.eulerAngles = _Vector3Ctor_(0, 90, 0)
driver.wait(20)
near(object.forward.x, 1)
