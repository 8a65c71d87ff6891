-- The acts that make effect objects.
local acts, u = require("acts"), require("units")
local same, near, v = acts.same, acts.near, u.v
local camera = GameObject.New("camera")
camera.tag = "MainCamera"
camera:AddComponent("Camera")
for name in ("hero spark dart dart_l project_waring_box project_waring_90 project_waring_180"):gmatch("%S+") do
    assert(Resources.Load("skill_assets/" .. name))   -- their objects count, too
end
driver.wait()
local objects = driver.objects("GameObject")
local actor = acts.actor(10, 0, 0)
local model = actor.m_player
local function ringOf(effect) return effect:FindChild("ring").localPosition.x end

-- An actor effect appears at its placeholder, stays there, stands still in a freeze, and goes with the timeline.
local timeline, act = acts.play(actor, 2, "ActorEffect", [[{"TriggerTime":0.25,"EffectData":{"EffectName":"spark",
    "BindPoint":"pa_head","Position":{"z":1},"LifeTime":0.25}}]], "Pause", '{"TriggerTime":0.75,"LifeTime":1}')
driver.wait()
assert(#act.Instances == 0 and act.TempInstance.name == "Spark" and not act.TempInstance.activeSelf)
driver.wait(5)
local effect = act.Instances[1]
local dust = effect:FindChild("dust"):GetComponent("ParticleSystem")
local ring, particles = ringOf(effect), dust.particleCount
near(ring, 4 * u.dt * 2)
assert(effect.parent == nil and effect:FindChild("glitter").activeSelf and particles > 0)
u.at(effect, 10, 2, 1)
driver.wait(7)
assert(ringOf(effect) == ring and dust.particleCount == particles)
driver.wait(2)
near(ringOf(effect), ring + 2 * u.dt * 2)
assert(dust.particleCount > particles)
driver.wait()
assert(effect.isnil and not act.TempInstance.isnil)

-- Seeking shows it at the low level; an editor moves the placeholder and saves.
timeline:SetLocalTime(0.75)
effect = act.Instances[1]
driver.wait(3)
near(ringOf(effect), 0.5)
near(effect:FindChild("dust"):GetComponent("ParticleSystem").particleCount, 8, 1)
assert(not effect:FindChild("glitter").activeSelf)
act:SetBindPoint("pa_position")
u.at(act.TempInstance, 10, 0, 1)
act.TempInstance.position, act.TempInstance.eulerAngles, act.TriggerTime = v(12, 1, 0), v(0, 45, 0), 0.5
local saved = SkillActEntityData.Parse(timeline:GetActEntityData():ToString()).SkillActDatas[1]
assert(saved.TriggerTime == 0.5 and saved.EffectData.BindPoint == "pa_position" and saved:GetFx() == "spark")
u.near(saved.EffectData.Position, 2, 1, 0)
u.near(saved.EffectData.Rotation, 0, 45, 0)

-- Without SyncDestroy it lives its own time, also when the timeline stops in a freeze.
timeline, act = acts.play(actor, 0.5, "ActorEffect", [[{"AttachToActor":true,"SyncDestroy":false,
    "EffectData":{"EffectName":"dart","LifeTime":1}}]], "Pause", '{"TriggerTime":0.375,"LifeTime":9}')
driver.wait(7)
effect = act.Instances[1]
assert(effect.name == "Dart" and effect.parent.name == "pa_position")
near(effect:FindChild("tip").localPosition.x, 7, 1.01)   -- its tweens take its life time
driver.wait(4)
assert(effect.isnil)

-- The low variant, where there is one; never for a screen effect, which an editor puts below the camera.
timeline = acts.load(actor, 1, "ActorEffect", '{"EffectData":{"EffectName":"dart"}}',
                     "ActorEffect", '{"EffectData":{"EffectName":"spark","BindPoint":"none"}}',
                     "ScreenEffect", '{"EffectData":{"EffectName":"dart"},"SyncDestroy":false}',
                     "ActorEffect", '{"EffectData":{"EffectName":"gold"}}')
local list = timeline:GetSkillActs()
same(list[3].TempInstance.parent.name, "pa_position")
list[3]:CreateTempInstance()
actor:PlayCurSkill(0, 1)
driver.wait()
same(list[1].Instances[1].name .. list[2].Instances[1].name .. list[3].Instances[1].name, "LowDartSparkDart")
u.at(list[2].Instances[1], 0, 0, 0)
same(list[3].Instances[1].parent, camera)
same(#timeline:GetActEntityData().SkillActDatas, 3)
driver.wait(7)
same(#list[3].Instances, 0)

-- Flights: to a target's bind point, or without one to a point in the actor's axes.
local targets = { acts.actor(10, 0, 4), acts.actor(13, 0, 4), acts.actor(10, 0, 9) }
local function flight(index)
    return ([[{"EffectData":{"EffectName":"dart","LifeTime":1},"AttackIndex":%d,"TargetPoint":"pa_head",
               "DefaultPoint":{"z":8}}]]):format(index)
end
actor:SetRotate(v(0, 90, 0))
timeline = acts.load(actor, 9, "FlyEffect", flight(2), "FlyEffect", flight(4), "FlyEffect", flight(0))
timeline:SetTarget(targets)
actor:PlayCurSkill(0, 3)
list = timeline:GetSkillActs()
driver.wait(6)
local share = (list[2].Instances[1].position.x - 10) / 8
near(share, 0.5, 0.13)
u.at(list[1].Instances[1], 10 + 3 * share, 2 * share, 4 * share)
u.at(list[3].Instances[1], 10 + 8 * share, 0, 0)
driver.wait(5)
same(#list[1].Instances, 0)

-- Lines, each as start and length.
for _, case in ipairs({ { 0, targets, "10,0:4" }, { 1, targets, "10,0:4 10,4:3 10,4:5" },
                        { 2, targets, "10,0:4 10,4:3 13,4:5.8" }, { 1, {}, "" }, { 2, {}, "" } }) do
    timeline, act = acts.load(actor, 9, "Line",
        ('{"EffectData":{"EffectName":"dart"},"TargetPoint":"pa_position","LineType":%d}'):format(case[1]))
    timeline:SetTarget(case[2])
    actor:PlayCurSkill(0, 3)
    driver.wait(2)
    local lines = {}
    for i, line in ipairs(act.Instances) do
        lines[i] = ("%.0f,%.0f:%.2g"):format(line.position.x, math.abs(line.position.z), line.localScale.z)
    end
    same(table.concat(lines, " "), case[3])
end

-- A warning is placed and saved in the actor's axes. A template that is no warning shows nothing.
timeline, act = acts.play(actor, 9, "AreaWarning", '{"AreaWarningType":6,"Offset":{"x":1,"y":5,"z":2}}',
                          "AreaWarning", '{"AreaWarningType":0}')
u.at(act.TempInstance, 12, 0, -1)
u.faces(act.TempInstance, 90)
driver.wait()
assert(Scene.Find("NoWarning") == nil)
act.TempInstance.position, act.TempInstance.eulerAngles = v(13, 0, 2), v(0, 120, 0)
saved = timeline:GetActEntityData().SkillActDatas
same(#saved, 1)
u.near(saved[1].Offset, -2, 5, 3)
u.near(saved[1].Rotation, 0, 30, 0)

-- Seen from above, 36 pixels a unit: a box of 2 by 4 ahead of the actor, and a fan that shows as a whole disc.
local ground, lens = GameObject.CreatePrimitive(4), camera:GetComponent("Camera")
ground.position, ground.localScale = v(10, 0, 0), v(3, 1, 3)
camera.position, camera.eulerAngles, lens.orthographic, lens.orthographicSize = v(10, 9, 0), v(90, 0, 0), true, 10
local function tinted()
    local text = ""
    for _, at in ipairs({ { 3.8, 0.8 }, { 4.2, 0 }, { 1, 1.2 }, { -1.8, 0 }, { -2.2, 0 } }) do
        local red, green = driver.pixel(640 + 36 * at[1], 360 + 36 * at[2])
        text = text .. (red > green + 50 and "x" or ".")
    end
    return text
end
for shape, expected in pairs({ [1] = "x....", [4] = "..xx." }) do
    timeline = acts.play(actor, 9, "AreaWarning", ('{"AreaWarningType":%d,"Scale":{"x":2,"y":4},"Time":1}'):format(shape))
    driver.wait(7)
    same(tinted(), expected)
    if shape == 1 then driver.wait(2) else timeline:Stop() end
    driver.wait()
    same(tinted(), ".....")
end
ground:DestroyImmediate()

-- A following effect trails the actor; fired twice, there is one.
actor:SetRotate(v(0, 0, 0))
timeline, act = acts.play(actor, 9, "FollowingEffect", '{"EffectName":"dart","Speed":4,"Offset":{"y":1}}')
driver.wait()
act:Trigger()
driver.wait()
local follower = actor:GetPlayerBindPoint("pa_follow")
same(follower.childCount, 1)
u.at(follower:GetChild(0), 10, 1, 0)
actor:SetPosition(v(18, 0, 0))
driver.wait()
u.at(follower:GetChild(0), 14, 1, 0)
timeline:Stop()
driver.wait()
assert(follower.childCount == 0 and not follower:GetComponent("FxFollowingTarget").enabled)

-- Nothing is left of an actor, also of what its touch timeline put elsewhere in the scene.
actor:PlayTouchSkill(SkillActEntityData.Parse(acts.text(9, "ActorEffect", '{"EffectData":{"EffectName":"dart"}}',
                                                        "AreaWarning", '{"AreaWarningType":6}')))
driver.wait()
for _, each in ipairs({ actor, unpack(targets) }) do each:Destroy() end
driver.wait(2)
same(driver.objects("GameObject"), objects)
actor:PlayCurSkill(0, 3)
u.logged()
