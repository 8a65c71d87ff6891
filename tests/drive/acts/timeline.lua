-- The timeline's clock and freezes, and the acts on the actor itself.
local acts, u = require("acts"), require("units")
local same, near, v = acts.same, acts.near, u.v
local actor = acts.actor()
local model = actor.m_player
local actions, arm = model:GetComponent("ActionComponent"), model:FindChild("arm")

-- Off until it is played; an act fires on the first frame that reaches its time; the end stops it.
local timeline, move = acts.load(actor, 1, "Move", '{"LifeTime":0.5,"Distance":3}')
driver.wait(3)
assert(not move.m_trigger and not timeline.enabled)
actor:PlayCurSkill(0.5, 3)
actor:SetRotate(v(0, 90, 0))
driver.wait(3)
assert(not move.m_trigger)
driver.wait(3)
u.at(model, 1.5, 0, 0)
driver.wait(5)
u.at(model, 3, 0, 0)
driver.wait()
assert(not timeline.enabled)
u.at(model, 0, 0, 0)
u.faces(model, 0)

-- Without a life time it never ends. A move that is destroyed leaves the model where it is.
timeline = acts.play(actor, 0, "Move", '{"Distance":2}')
driver.wait(40)
timeline:RemoveSkillActComponent(-1)
timeline:RemoveSkillActComponent(1)
same(#timeline:GetSkillActs(), 1)
assert(timeline.enabled)
timeline:RemoveSkillActComponent(0)
timeline:AddSkillActComponent(SkillHelper.CreateNewSkillActComponent(acts.Kind.Pause, actor))
same(timeline:GetActEntityData():ToString(), '0\n13\n{"TriggerTime":0,"LifeTime":0.1}')
timeline:SetLifeTime(1)
timeline:SetDestroyWhenFinish(true)
driver.wait()
assert(timeline.isnil)
u.at(model, 0, 0, 2)

-- The queue waits for its trigger, drops what the actor lacks, and goes back to the first action.
local queue = [[{"TriggerTime":0.5,"Animation":[{"AnimationName":"@wave","Times":2},{"AnimationName":"none"},
                 {"AnimationName":"@bow","Speed":2}]}]]
timeline = acts.play(actor, 9, "AnimationQueue", queue)
driver.wait(3)
assert(actions:GetCurrAniName() ~= "wave")
driver.wait(16)
same(actions:GetCurrActionName(), "wave")
driver.wait(2)
same(actions:GetCurrActionName(), "bow")
near(arm.localPosition.y, 0.5)
driver.wait(2)
same(actions:GetCurrActionName(), "bow")
driver.wait()
assert(actions:GetCurrActionName() ~= "bow")
timeline:Stop()
timeline:SetLocalTime(2.75)
driver.wait(2)
u.near(arm.localPosition, 0, 0.5, 0)
timeline:SetLocalTime(1.75)
timeline:SetLocalTime(3.5)
driver.wait(2)
u.near(arm.localPosition, 0.25, 0, 0)

-- A freeze holds the queue and not the move; the first pause to end resumes; the rest is played faster.
actor:Reset()
timeline = acts.play(actor, 4, "AnimationQueue", '{"Animation":[{"AnimationName":"@bow","Times":9,"Speed":0.5}]}',
                     "Pause", '{"TriggerTime":0.5,"LifeTime":1.5}', "Pause", '{"TriggerTime":0.75,"LifeTime":0.5}',
                     "Move", '{"TriggerTime":0.75,"Distance":1}', "Pause", '{"TriggerTime":1.5,"LifeTime":0}')
same(timeline.m_speed, 2)
driver.wait(4)
local frozenAt = arm.localPosition.y
assert(frozenAt > 0)
driver.wait(5)
near(arm.localPosition.y, frozenAt)
u.at(model, 0, 0, 1)
driver.wait(3)
near(arm.localPosition.y, frozenAt + 3 * u.dt * 2)

-- A material and a scale are undone at their time, at a stop, and when the timeline is destroyed.
local body = model:FindChild("body"):GetComponent("SkinnedMeshRenderer")
local skin = body.sharedMaterial
local function change()
    acts.play(actor, 9, "Scale", '{"TriggerTime":0.5,"Scale":2}', "ChangeMaterial", [[{"TriggerTime":0.5,"LifeTime":1,
        "MaterialDatas":[{"Render":"body","Material":"gold"},{"Render":"body","Material":"gold"},
                         {"Render":"arm","Material":"gold"},{"Render":"body","Material":"dart"}]}]])
    driver.wait(3)
    same(body.sharedMaterial, skin)
    driver.wait(4)
    assert(body.sharedMaterial.name:match("gold"))
    near(model.localScale.y, 1.5, 0.13)
end
change()
driver.wait(4)
assert(body.sharedMaterial ~= skin)
driver.wait()
same(body.sharedMaterial, skin)
driver.wait(7)
near(model.localScale.y, 2)
driver.wait(4)
near(model.localScale.y, 1.5, 0.13)
driver.wait(5)
near(model.localScale.y, 1)
for _, cut in ipairs({ actor.StopCurSkill, actor.SetCurSkillAct }) do
    change()
    cut(actor, nil)
    driver.wait(2)
    same(body.sharedMaterial, skin)
    near(model.localScale.y, 1)
end

-- Where two overlap, the model is as it was when both have ended.
local gild = '{"TriggerTime":%g,"LifeTime":0.5,"MaterialDatas":[{"Render":"body","Material":"gold"}]}'
local grow = '{"TriggerTime":%g,"LifeTime":0.25,"Scale":1.5,"ChangeTime":0.125,"RevertTime":0.125}'
acts.play(actor, 9, "ChangeMaterial", gild:format(0), "ChangeMaterial", gild:format(0.25),
          "Scale", grow:format(0), "Scale", grow:format(0.25))
driver.wait(5)
assert(body.sharedMaterial.name:match("gold"), "the second goes on")
driver.wait(9)
same(body.sharedMaterial, skin)
near(model.localScale.y, 1)

-- Current and touch timeline stop each other, and a touch doesn't replay those before it.
local flash = SkillActEntityData.Parse(acts.text(9, "ShaderEffect", '{"ColorId":8}'))
timeline = acts.play(actor, 9)
for _ = 1, 3 do
    actor:PlayTouchSkill(flash)
    driver.wait()
end
assert(actor.m_colorId == 3 and not timeline.enabled)
actor:PlayCurSkill(0, 3)
assert(timeline.enabled and not actor.m_touchAct.enabled)

u.logged()
acts.play(actor, 1, "ImageEffect", '{"ImageEffectType":2}')
driver.wait()
assert(driver.log()[1].text:match("7 numbers expected in Para, found 3"))

-- The face act asks the scripts for its preset, and gives the face back.
local eye = GameObject.New("eye")
eye.transform:SetParent(model.transform, false)
local face = eye:AddComponent("MeshRenderer")
face.sharedMaterial = skin
function MakeFace(object, name)
    local preset = PlayerFaceData.PlayerFaceData()
    preset.eyes = tonumber(name)
    PlayerFace.MakeFace(object, preset)
end
acts.play(actor, 0.5, "ChangeFace", '{"FaceConfig":"7"}')
driver.wait(2)
same(face.material:GetFloat("_Tile"), 7)
driver.wait(4)
same(face.material:GetFloat("_Tile"), 0)
