-- The voices of a preview actor, and the audio act. "hum" is half a second of 400 Hz.
local acts, u = require("acts"), require("units")
local same, near = acts.same, acts.near
GameObject.New("editor"):AddComponent("SkillEditorScene")
local players = PlayerMgr.get_GetInstance()
local actor = players:GetPlayerEntityById(players:AddPlayerEntity("hero"))
local hum = Resources.Load("skill_assets/hum")
driver.wait()
local voices = driver.objects("AudioSource")

-- The volume rises, stays and falls while the clip loops; the voice stays where the actor was.
actor:SetPosition(u.v(1, 2, 3))
actor:PlayAudio(hum, 0.5, 1, 3, 0.8, 2)
actor:SetPosition(u.v(0, 0, 0))
local source = Scene.Find("audio"):GetComponent("AudioSource")
u.at(source.gameObject, 1, 2, 3)
assert(source.spatialBlend == 1 and source.volume == 0)
for _, step in ipairs({ { 2, 0.4 }, { 2, 0.8 }, { 12, 0.8 }, { 4, 0.4 }, { 3, 0.1 } }) do
    driver.wait(step[1])
    near(source.volume, step[2])
    assert(source.isPlaying)
end
driver.wait()
assert(not source.isPlaying)

-- The act is heard for the length of its clip, on the voice that is idle again.
acts.play(actor, 9, "Audio", '{"TriggerTime":0.5,"AudioName":"hum","Volume":0.5,"AudioType":1}')
for _, step in ipairs({ { 3, false }, { 3, true }, { 2 }, { 4, false } }) do
    driver.sound()
    driver.wait(step[1])
    assert(step[2] == nil or (driver.sound(400) > 0.05) == step[2])
end
same(source.volume, 0.5)
same(driver.objects("AudioSource"), voices + 1)

-- A second sound takes a second voice; both end with the actor.
for _ = 1, 2 do actor:PlayAudio(hum, 0, 0, 9, 1, 1) end
same(driver.objects("AudioSource"), voices + 2)
players:DeletaPlayerEntityById(1)
driver.wait()
same(driver.objects("AudioSource"), voices)
u.logged()
