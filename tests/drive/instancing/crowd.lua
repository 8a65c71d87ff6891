-- A baked arm, one and a half long, beside the skinned one. A frame of the client is a frame of its clips; "raise" has 9.
local u, view = require("units"), require("flat_view")
local v, black, yellow, blue = u.v, view.black, { 255, 255, 0 }, { 0, 0, 255 }
local firstFrame = driver.frame()
local function now() return firstFrame / 60 + (driver.frame() - firstFrame) * u.dt end
local function load(name) return GameUtil.SyncLoad("models/" .. name .. ".z3kext") end
local function spawn(name, x, y)
    local object = Spawner.Init():CreateInstance(load(name .. ".prefab"))
    object.position = v(x or 0, y or 0, 0)
    return object:GetComponent("AnimationInstancing"), object
end
load("daylight.prefab"):Instantiate()
local arm, object = spawn("baked_arm", -2, -1)
local clips = GameUtil.GetAnimationNameIndex(arm)
assert(arm:GetAnimationTimeLength("raise") == 9 / 8 and arm:GetAnimationTimeLength("none") == 0)

-- The same picture, on whole frames and between them.
local skinned = load("arm.prefab"):Instantiate()
skinned.position = v(1, -1, 0)
for _, frame in ipairs({ 0, 3.5, 8 }) do
    arm:PlayAnimation(clips.hold)
    arm.playSpeed, arm.curFrame = 0, frame
    load("raise.anim"):SampleAnimation(skinned, frame / 8)
    driver.wait()
    local covered, different = 0, 0
    for x = -0.2, 1.6, 0.04 do
        for y = -1.2, 0.6, 0.04 do
            local baked, real = view.at(x - 1.995, y + 0.005), view.at(x + 1.005, y + 0.005)
            covered, different = covered + (real > 0 and 1 or 0), different + (math.abs(baked - real) > 2 and 1 or 0)
        end
    end
    assert(covered > 150 and different <= 4, ("frame %g: %d of %d differ"):format(frame, different, covered))
end
skinned:SetActive(false)

for name, frames in pairs({ raise = { 7.5, 8, 8 }, loop = { 7.5, 0.5, 1.5 }, swing = { 7.5, 7.5, 6.5 }, hold = { 7.5, 8, 8 } }) do
    arm:PlayAnimation(clips.lift)
    arm:PlayAnimation(clips[name])
    arm.curFrame = 6.5
    for _, frame in ipairs(frames) do
        driver.wait()
        assert(arm.curFrame == frame, name .. " " .. arm.curFrame)
    end
    arm:PlayAnimation(clips[name])
    assert(arm.curFrame == (name == "loop" and 1.5 or 0), "only a loop goes on")
end
u.logged()
arm:PlayAnimation(6)
assert(driver.log()[1].text == "The requested animation index is out of the count.")

-- Half way from lying at 0 to lying at 1.
object.position = v(0, 0, 0)
arm:PlayAnimation(clips.lift)
arm:PlayAnimation(clips.hold)
arm:CrossFade(clips.lift, 0.5)
driver.wait(2)
view.shows(0.7, 0.5, yellow)
u.at(object:FindChild("hand"), 1, 0.5, 0)
driver.wait(2)
view.shows(0.7, 0.5, black)
view.shows(0.7, 1, yellow)

-- A flag and a bind point on the moving hand. At the end it is at (0, 1), turned by 45 degrees.
local flag, flagObject = spawn("flag", 2)
driver.wait()
view.shows(2, 0.4, black)
arm:Attach("foot", flag)
u.logged("Can't find the bone.")
arm:Attach("hand", flag)
driver.wait()
view.shows(1, 1.6, blue)
arm:PlayAnimation(clips.raise)
driver.wait(10)
view.shows(-0.4, 1.4, blue)
u.at(object:FindChild("hand"), 0, 1, 0)
object.position = v(-1, 0, 0)
driver.wait()
view.shows(-1.4, 1.4, blue)
local bone = arm:GetBonePosAndDir("hand")
u.near(bone[1], -1, 1, 0)
u.near(bone[2], 0, 0, 1)
arm:Deattach(flag)
driver.wait()
view.shows(-1.4, 1.4, black)
arm:Attach("hand", flag)
object:SetActive(false)
assert(not flagObject.activeSelf)
object:Destroy()
driver.wait()
assert(flagObject.isnil)

-- Colour and flash for one of many, which are more than a package holds; also one by one.
local many = {}
for i = 1, 1030 do
    many[i] = spawn("baked_arm", i == 1030 and 1 or -3, -1.5)
    many[i]:PlayAnimation(clips.lift)
end
many[1030]:SetMainColor(Color.Color(1, 0, 0, 1))
for _, use in ipairs({ false, true }) do
    AnimationInstancingMgr.Instance.UseInstancing = use
    driver.wait()
    view.shows(-2.5, -0.5, yellow)
    view.shows(1.5, -0.5, { 255, 0, 0 })
end
many[1030]:SetHitPower(now())
driver.wait()
view.shows(1.5, -0.5, { 255, 149, 149 })
view.shows(-2.5, -0.5, yellow)
driver.wait(2)
view.shows(1.5, -0.5, { 255, 0, 0 })

-- Out of view nothing advances.
view.eye.position = v(100, 0, -10)
driver.wait()
local frame = many[1].curFrame
driver.wait()
assert(many[1].curFrame == frame)
view.eye.position = v(0, 0, -10)
GameUtil.ReleaseInstanceResource()
driver.wait(2)
view.shows(1.5, -0.5, black)

-- A late spectator catches up with the clock.
local spectator, seat = spawn("baked_arm")
seat:AddComponent("SceneAudience")
driver.wait()
u.logged("needs a SceneAudienceMgr")
GameObject.New("stands"):AddComponent("SceneAudienceMgr")
spectator, seat = spawn("baked_arm")
local audience, seen, kinds = seat:AddComponent("SceneAudience"), {}, 0
for _ = 1, 400 do
    driver.wait()
    kinds, seen[spectator.aniIndex] = kinds + (seen[spectator.aniIndex] and 0 or 1), true
end
assert(kinds > 1 and audience.playTime >= now() and audience.playTime <= now() + 5)
u.logged()

local broken = spawn("broken")
assert(not broken.enabled and GameUtil.GetAnimationNameIndex(broken) == nil)
assert(driver.log()[2].text:find("^Initialize animation failed"))

-- A curve bullet fades to the animation of its phase.
local entity = u.new(0, 0, 0)
local owner, hand = GameObject.New("model"), GameObject.New("hand")
owner.transform:SetParent(entity.transform, false)
hand.transform:SetParent(owner.transform, false)
local bullet, body = spawn("baked_arm")
bullet:PlayAnimation(clips.lift)
body:AddComponent("SkillCurveBulletUpdater")
GameUtil.SetCurveBulletData(body, owner, seat, "hand", "c", "c", "c", "c", "c", "c", "c", "c", "c", "", "", "", print)
driver.wait(2)
assert(bullet.aniIndex == clips["@curveBullet_charge"] and bullet.curFrame == 2)
u.logged()
assert(Scene.Find("(singleton) AnimationInstancing.AnimationInstancingMgr"))
assert(Scene.Find("(singleton) AnimationInstancing.AnimationManager"))

-- What hangs on a bind point moves as smoothly as the figure, also after another animation.
local lifted, lifting = spawn("baked_arm")
driver.step(1 / 32)   -- four to a baked frame
lifted:PlayAnimation(clips.lift)
driver.wait()
lifted:PlayAnimation(clips.raise)
local palm, height = lifting:FindChild("hand"), nil
for _ = 1, 8 do
    driver.wait()
    assert(palm.localPosition.y ~= height)
    height = palm.localPosition.y
end
