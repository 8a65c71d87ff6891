-- A rider with two "feet": a cart with his seat, and a horse that animates and raises dust.
local u = require("units")
local v = u.v
local entity = GameUtil.SyncLoad("riding/rider.z3kext"):Instantiate()
local rider, cart, horse, seat = Scene.Find("rider"), Scene.Find("cart"), Scene.Find("horse"), Scene.Find("seat")
local body, gaits = rider:GetComponent("ULBodySepComponent"), horse:GetComponent("Animator")

-- Neither a ride before the build nor its end without one moves the body.
entity.position = v(5, 1, 0)
body:SwitchBodyFollowBPState(true)
body:SwitchBodyFollowBPState(false)
assert(rider.parent == entity and cart.parent == rider)

-- The feet follow its position, not its facing.
body:Build(100)
body:Build(0)
entity.position, entity.eulerAngles = v(7, 1, 0), v(0, 30, 0)
driver.wait(12)
assert(horse.parent.name == "rider's FootRoot")
u.at(horse, 7, 1, 2)
u.faces(horse, 90)
local dust = Scene.Find("AnimationFootTouchGroundHandler's Fx Root")
assert(dust.childCount == 0, "only runs raise dust")

local function aim() return gaits:IsInTransition(0) and gaits:GetNextAnimatorStateInfo(0) or gaits:GetCurrentAnimatorStateInfo(0) end
local function plays(name, direction, state, frames)
    if direction then body:ApplyAnimationDir(direction + 120) end   -- the feet's yaw and the animation's offset
    body:PlayAnimation(name, 0.1)
    assert(aim():IsName(state), state)
    local time = aim().normalizedTime
    driver.wait(frames)
    return time
end
assert(math.abs(plays("@run02", 354, "@run02_00", 2) - 0.1) < 1e-4)
plays("@run02", 11.1, "@run02_00", 1)   -- too soon
local lap = rider:GetComponent("Animator"):GetCurrentAnimatorStateInfo(0).normalizedTime % 1
assert(lap > 0.2 and math.abs(plays("@run02", 11.1, "@run02_01", 4) - lap) < 1e-4)
plays("@run02", -19.1 - 720, "@run02_15", 4)
plays("@run02", 10.9, "@run02_00", 4)
body:ApplyAnimationDir(120)
body:PlayAnimation("@run02", 0)
assert(not gaits:IsInTransition(0), "a loop isn't started again")

-- Dust lies where the hoof was, and is used again.
driver.wait(80)
assert(dust.childCount >= 1 and dust.childCount <= 3)
u.at(dust:GetChild(0), 8, 1, 2)
plays("wave", nil, "@run02_00", 1)
body:PlayAnimation("fall", 0)
assert(gaits:GetCurrentAnimatorStateInfo(0):IsName("fall"))
plays("rear", nil, "rear", 6)
assert(gaits:IsInTransition(0), "the pair has a long fade")
driver.wait(20)
for i = 0, dust.childCount - 1 do assert(not dust:GetChild(i).activeSelf) end
body:SetAnimatorSpeed(2)
assert(gaits.speed == 2 and body:IsBodyFollowBPAnimation("rear") and not body:IsBodyFollowBPAnimation("fall"))

-- On its seat the body keeps the entity's facing, and the feet follow the entity. Each ride returns to its own parent.
for _, parent in ipairs({ entity, GameObject.New("other") }) do
    rider.parent = parent
    body:SwitchBodyFollowBPState(true)
    body:SwitchBodyFollowBPState(true)
    parent.position, parent.eulerAngles = v(-4, 9, 3), v(0, 40, 0)
    local height = cart.position.y
    driver.wait()
    assert(rider.parent == seat)
    u.at(rider, -4, height + 3, 3)
    u.faces(rider, 45)
    body:SwitchBodyFollowBPState(false)
    assert(rider.parent == parent)
    u.at(rider, -4, 9, 3)
    u.faces(rider, 40)
    driver.wait()
    u.at(cart, -4, 8, 3)
end

-- A ride that nobody ends or begins again ends by itself, and leaves nobody behind.
rider.parent = entity
body:SwitchBodyFollowBPState(true)
driver.timescale(100)
driver.wait(40)   -- 1000 s, for two feet
driver.timescale(1)
entity.position, entity.eulerAngles = v(-4, 9, 3), v(0, 40, 0)
driver.wait()
assert(rider.parent == entity)
u.at(cart, -4, 8, 3)

-- A lost foot is skipped; the horse has no seat. The feet end with the component.
cart:DestroyImmediate()
body:SwitchBodyFollowBPState(true)
driver.wait()
u.at(rider, -4, 9, 3)
rider:Destroy()
driver.wait()
assert(horse.isnil and dust.isnil)

-- Body and feet end with the entity, too: during a ride, also one that a script ends a moment later, and when they were
-- never shown.
for _, parent in ipairs({ GameObject.New("shown"), GameObject.New("late"), GameObject.New("hidden") }) do
    local isShown = parent.name ~= "hidden"
    parent:SetActive(isShown)
    entity = GameUtil.SyncLoad("riding/rider.z3kext"):InstantiateWithParent(parent.transform)
    rider, cart = entity:FindChild("rider"), entity:FindChild("rider/cart")
    body = rider:GetComponent("ULBodySepComponent")
    body:Build(0)
    if isShown then body:SwitchBodyFollowBPState(true) end
    driver.wait()
    if parent.name == "late" then
        entity:DestroyImmediate()
        body:SwitchBodyFollowBPState(false)
    else
        entity:Destroy()
    end
    driver.wait(3)
    assert(rider.isnil and cart.isnil and not Scene.Find("rider's FootRoot"), parent.name)
end
u.logged()
