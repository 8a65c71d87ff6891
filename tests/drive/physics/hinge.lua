-- The simulation runs only while somebody counts on it, and a built hinge swings within its limits.
local V = _Vector3Ctor_
local stone = GameObject.New("stone")
stone:AddComponent("Rigidbody")
local function falls()
    local before = stone.position.y
    driver.wait(2)
    return stone.position.y < before
end
assert(not falls())
GameUtil.RemoveRigidbody()
GameUtil.AddRigidbody()
assert(not falls(), "the count was -1")

local post = GameObject.New("post")
local builder, idle = post:AddComponent("HingeJointBuilder"), GameObject.New("idle"):AddComponent("HingeJointBuilder")
idle:Build()
assert(driver.objects("Rigidbody") == 1, "nothing to attach")
idle.enabled = false
assert(falls(), "one builder is left")
LateTickGame = function() error("a failing script") end
assert(falls())
LateTickGame = function() end

local sign = GameObject.CreatePrimitive(Primitive.Cube)
sign.transform.parent = post.transform
sign.position = V(2, 0, 0)
builder.AttachCube, builder.SpringVal, builder.SpringDamper, builder.SwingAngle = sign, 5, 0.3, 30
builder:Build()
builder:Build()
assert(driver.objects("HingeJoint") == 1 and driver.objects("Rigidbody") == 3)
assert(sign.name == "post's Joint" and sign.layer == 10 and sign.transform.parent == nil)

local least, most = 0, 0
local function yaw() return (sign.eulerAngles.y + 180) % 360 - 180 end
sign:GetComponent("Rigidbody").angularVelocity = V(0, 20, 0)
for _ = 1, 360 do
    driver.wait()
    least, most = math.min(least, yaw()), math.max(most, yaw())
end
assert(math.abs(most - 30) < 1 and least < -5 and least > -30, least .. " to " .. most)
assert(math.abs(yaw()) < 1, "the spring has brought it back")

post.position = V(0, 1, 0)
driver.wait(30)
assert(math.abs(sign.position.x - 2) < 0.02 and math.abs(sign.position.y - 1) < 0.02, "it hangs on its post")

post:Destroy()
driver.wait(2)
assert(sign.isnil and not falls())

-- Also when the post was never shown.
local hidden, lamp = GameObject.New("hidden"), GameObject.New("lamp")
hidden:SetActive(false)
builder = hidden:AddComponent("HingeJointBuilder")
builder.AttachCube = lamp
builder:Build()
hidden:Destroy()
driver.wait(2)
assert(lamp.isnil)
