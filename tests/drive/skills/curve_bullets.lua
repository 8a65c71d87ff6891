-- A hawk charges (1 forward, right and up in 0.5 s), flies (8 a second) and strikes (2 in 0.5 s).
local u = require("units")
local v, note, heard = u.v, u.note, u.heard
local function below(parent, name)
    local object = GameObject.New(name)
    object.transform:SetParent(parent.transform, false)
    return object
end
local entityObject, entity = u.new(0, 0, 0)
local replay = note("replay")
function entity.RequestReplayStandOrRunAnimation() replay() end
local owner = below(entityObject, "model")
local hand = below(below(owner, "arm"), "hand")
local resting, target = below(hand, "@curveBullet"), GameObject.New("target")
hand.localPosition = v(-0.75, 1, -0.75)
local hawk = GameUtil.SyncLoad("flight/hawk.prefab.z3kext"):Instantiate()
local actions, updater = hawk:GetComponent("ActionComponent"), hawk:GetComponent("SkillCurveBulletUpdater")
hawk.localScale = v(2, 2, 2)
local function throw(onEnd, strike, bindPoint)
    GameUtil.SetCurveBulletData(hawk, owner, target, bindPoint or "hand", "slow", "slow", "slow", "fast", "none", "fast",
                                strike or "strike", "none", "", "", "", "", onEnd)
end
local function passes(...)
    for _, point in ipairs({ ... }) do
        driver.wait()
        u.at(hawk, unpack(point))
    end
end
driver.wait()

-- Without curves for the strike the flight goes all the way, and ends there.
target.position = v(0, 0, 2)
throw(note("end"), "unknown")
driver.wait(7)
u.at(hawk, 0, 1.75, 1)
heard("replay end")

-- The change of a phase moves nothing. The strike makes up for what the flight left, and shifts against the target.
target.position = v(0, 0, 5)
throw(note("end"))
assert(not resting.activeSelf and actions:GetCurrActionName() == "@curvebullet_charge")
passes({ -0.5, 1.25, -0.5 }, { -0.25, 1.5, -0.25 }, { 0, 1.75, 0 }, { 0, 1.75, 0 })
heard("replay")
assert(actions:GetCurrActionName() == "@curvebullet_fly")
driver.timescale(0)
passes({ 0, 1.75, 0 }, { 0, 1.75, 0 })
driver.timescale(1)
passes({ 0, 1.75, 1 }, { 0, 1.75, 2 }, { 0, 1.75, 2 }, { 0, 1.75, 2.75 })
assert(actions:GetCurrActionName() == "@curvebullet_attack" and hawk.forward.y < 0)
target.position = v(0, 0, 6)
passes({ 0, 1.75, 2.5 }, { 0, 1.75, 3.25 })
heard("")
passes({ 0, 1.75, 3.25 }, { 0, 1.75, 3.25 })
heard("end")
assert(resting.activeSelf and resting.localScale.x == 2)

-- A target within reach skips the flight; the end function throws again; that flight ends with its target.
target.position = v(0, 0, 1)
throw(function() note("first")() throw(note("second")) end)
driver.wait(9)
heard("replay first")
passes({ -0.5, 1.25, -0.5 })
assert(not resting.activeSelf)
target:Destroy()
driver.wait(9)
heard("second")

-- A refused flight lets go of its function without a call.
target = GameObject.New("target")
local kept = setmetatable({ [note("refused")] = true }, { __mode = "k" })
throw(next(kept), nil, "no such bone")
driver.wait(12)
collectgarbage()
assert(resting.activeSelf and not next(kept))
u.raises("bullet's not exist", GameUtil.SetCurveBulletData, nil)
u.raises("bullet's owner not exist", GameUtil.SetCurveBulletData, hawk, 1)
u.raises("bullet's target not exist", GameUtil.SetCurveBulletData, hawk, owner)
GameUtil.SetCurveBulletData(target)

-- Whatever cuts a flight short, the copy that it hid is seen again.
throw()
driver.wait(2)
assert(not resting.activeSelf)
throw(nil, nil, "nowhere")
assert(resting.activeSelf and resting.localScale.x == 2)
below(owner, "other hand")
throw()
throw(nil, nil, "other hand")
assert(resting.activeSelf)
local first = hawk
hawk = first:Instantiate()
throw()
assert(not resting.activeSelf)
hawk:Destroy()
driver.wait()
assert(resting.activeSelf)
hawk = first

-- Tried out by its own fields, and cut after the charge, it glides home.
updater._owner, updater._target, updater._bindpoint, updater._edId, updater._1 = owner, target, hand, 1, true
driver.wait(5)
u.at(hawk, -0.75, 1.75, 0)
passes({ -0.75, 1.375, -0.375 })
assert(hawk.parent == hand and not updater._1)
heard("replay")

updater._edId = 100
throw(function() note("last")() hawk:DestroyImmediate() end)
driver.wait(15)
heard("replay last")
u.logged()
