-- The shader act and the shadow act, on a preview actor.
local acts = require("acts")
local actor = acts.actor()
local model = actor.m_player
local body = model:FindChild("body"):GetComponent("SkinnedMeshRenderer")
body.material.shader = "Lumen Crest/Character"
model:AddComponent("CanYing")
driver.wait()

acts.play(actor, 9, "ShaderEffect", '{"Hit":3,"LifeTime":0.25,"TweenDuration":0.25}')
driver.wait(3)
acts.same(body.material:GetFloat("_Hit"), 3)
driver.wait(3)
acts.same(body.material:GetFloat("_Hit"), 1)

acts.play(actor, 9, "Shadow", '{"Interval":0.2,"LifeCycle":9,"FadeSpeed":9,"LifeTime":1}')
driver.wait(6)
assert(driver.objects("FadeInOut") >= 2 and driver.objects("FadeInOut") <= 3)
driver.wait(5)
acts.same(driver.objects("FadeInOut"), 0)

-- One that is over, or hasn't fired, leaves the afterimages of another timeline alone.
local afterimages = model:GetComponent("CanYing")
afterimages.enabled = true
acts.play(actor, 9, "Shadow", '{"TriggerTime":5}')
actor:StopCurSkill()
assert(afterimages.enabled)

-- They are as faint as the model.
afterimages.enabled = false
TweenShaderEffect.Begin_2(model, 1, 0, 9, 0.25)
afterimages.enabled = true
driver.wait(4)
acts.same(Scene.Find("afterimage"):GetComponent("Renderer").material:GetFloat("_Alphabias"), 0.25)
