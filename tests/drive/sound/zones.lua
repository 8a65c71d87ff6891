-- Ambient zones, the mix count, and where the listener stands.
local units, cameras, ears = require("units"), require("cameras"), require("ears")
local v, man = units.v, SoundEventMan.Instance
man:LoadBank("tones")
local head = GameObject.New("head")
head.transform:SetParent(cameras.eye.transform, false)
head:AddComponent("SoundListener")
local watcher = GameObject.New("watcher"):AddComponent("EventHostListener")
local function stand(x, y, z) head.position = v(x, y, z) end

-- A circle ignores heights; its parameter is the whole distance.
man:SpawnNewAudioPlantingGo(100, 0, 0, "Play_curve", "Stop_curve", "near", true, 1, 10, 0, 0, 0, false)
for _, case in ipairs{ { 110.01, 0, 0 }, { 109.99, 0, 0.5 }, { 100, 0, 1 }, { 109, 12, 0.25 }, { 89, 0, 0 } } do
    stand(case[1], case[2], 0)
    ears.mono(400, case[3])
end
stand(100, 0, 0)
ears.mono(400, 1)
man:ClearAudioPlantingGo()
ears.silence()
assert(driver.objects("AudioPlantingComponent") == 0)

-- A new zone waits for a move or a refresh. A box turns with its object; an unknown shape holds nobody.
man:SpawnNewAudioPlantingGo(100, 50, 0, "Play_curve", "Stop_curve", "near", false, 0, 0, 20, 4, 1, true)
man:SpawnNewAudioPlantingGo(100, 0, 0, "Play_loop", "", "", false, 2, 99, 99, 99, 99, false)
local box = man.m_arrAudioPlantingCom[1]
box.gameObject.eulerAngles = v(0, 90, 0)
ears.silence()
watcher:MakeRefreshListener()
driver.wait()
ears.mono(nil, 0.7)   -- the camera's distance, 6
for _, case in ipairs{ { 100, 2.1, false }, { 109.9, 1.9, true }, { 110.1, 0, false } } do
    stand(case[1], 0, case[2])
    driver.wait()
    assert(box.EventIsPlay == case[3])
end
man:ClearAudioPlantingGo()

-- The music hears of the camera's distance once it is marked.
local music = man:PlaySound("Play_bgm")
ears.mono(600, 1)
man:MarkSoundOneToBgm(music)
ears.mono(600, 0.4)
man:StopSound(music)

-- Hits near the listener are counted at once; far ones aren't.
local function hit(x)
    local id = man:PlaySound("Army_attack_sword_hit")
    man:GetSoundOneByPlayingID(id).gameObject.position = v(x, 0, 0)
end
stand(0, 0, 0)
hit(19)
hit(21)
ears.mono(800, 2)
hit(0)
ears.mono(800, 0.75)

-- The debug drawing: a collider in 3D, a red outline otherwise. The watcher flies the camera then.
man:SpawnNewAudioPlantingGo(0, 0, 0, "", "", "", true, 1, 3, 1, 2, 5, false)
local zone = man.m_arrAudioPlantingCom[1]
local function has(class) return zone.gameObject:GetComponent(class) end
local function redPixels()
    local count = 0
    for y = 0, 359 do
        local r, g = driver.pixel(320, y)
        count = count + (r == 255 and g == 0 and 1 or 0)
    end
    return count
end
driver.resize(640, 360)
watcher.isDebugMode = true
driver.wait(2)
assert(has("SphereCollider").radius == 3)
zone.shapeType = 0
driver.wait()
units.near(has("BoxCollider").size, 2, 5, 1)
assert(not has("SphereCollider") and redPixels() == 0)
zone.is3D, zone.width = false, 7
driver.wait()
assert(not has("BoxCollider") and redPixels() > 0)
driver.key("w", true)
driver.wait(4)
driver.key("w", false)
units.at(watcher.gameObject, 0, 0, 1)
watcher.isDebugMode = false
driver.wait(2)
assert(not has("LineRenderer"))
watcher.gameObject:Destroy()

-- The listener stands ahead of the camera, as it is after this frame's move.
head:AddComponent("AudioListenerDisController").heightWeightRate = 0.5
cameras.follow.targetPitch, cameras.follow.defaultFollowDistance = 30, 10
cameras.follow:ForcePosition()
driver.wait()
units.at(head, 0, cameras.eye.position.y - 2.5, 0)
cameras.rig.camMode = 1
driver.wait()
units.near(head.localPosition, 0, 0, 0)

local follower, followed = GameObject.New("sound"), GameObject.New("followed")
follower:AddComponent("AudioFollowComponent"):Build(followed)
followed.position = v(1, 2, 3)
driver.wait()
units.at(follower, 1, 2, 3)
followed:Destroy()
driver.wait(2)
assert(follower.isnil)
units.logged()
