-- Pooled voices: fades, categories, limits, and the one call at the end.
local units, ears = require("units"), require("ears")
local note, heard = units.note, units.heard
local pool = SoundCacheMan.Instance

local function request(name, category, priority)
    driver.wait(2)   -- a clip refuses two voices at once
    return GameUtil.RequestSound(ears.path(name), category or "ui", priority or 100)
end
local function loop(name, category, priority)
    local voice = assert(request(name, category, priority))
    voice.volume = 1
    voice:Play(0, 0, true, 0)
    return voice
end
local function wait(seconds) driver.wait(math.floor(seconds * 20 + 0.5)) end

-- A voice waits for its clip. One that was stopped meanwhile and reused doesn't get it.
local voice = request("800.wav")
voice:Play(0, 0, false, 0, note "stopped")
voice:Stop(0)
heard "stopped:false"
assert(GameUtil.RequestSound(ears.path "400.wav", "ui", 1) == voice)
assert(not GameUtil.RequestSound(ears.path "400.wav", "ui", 1))
voice:Play(0, 0, false, 0, note "end")
wait(0.4)
ears.mono(400, 1)
heard ""
wait(1)
heard "end:true"

-- Fading in, and out before the end.
voice = request("800.wav")
voice:Play(1, 0.5, false, 0, note "faded")
wait(0.4)
ears.mono(800, 0.5, 0.05)
wait(0.55)
ears.mono(800, 1)
wait(0.4)
ears.mono(800, 0.5, 0.1)
wait(0.4)
heard "faded:false"

-- The faded voice waits for its new owner. A replay isn't cut by the first play; a callback may start the next sound.
voice = request("400.wav")
wait(0.3)
voice:Play(0, 0, false, 0, note "replaced")
wait(0.7)
voice:Play(0, 0, false, 0, function()
    local next = GameUtil.RequestSound(ears.path "stairs.wav", "ui", 1)
    next:SetTimeAt(2)
    next:Play(0, 0, false, 0, note "next")
    error("on purpose")
end)
wait(0.6)
ears.mono(400, 1)
wait(0.6)
units.logged "on purpose"
ears.mono(800, 1)
wait(4)
heard "next:true"

-- A category's volume and mute; neither brings back a voice that is fading out.
voice = loop("400.wav", "background")
local outside = GameObject.New("outside"):AddComponent("AudioSource")
outside.gameObject:AddComponent("SoundAutoBinding")
driver.wait()
assert(outside.volume == 0.5 and GameUtil.GetVolume("background") == 0.5)
GameUtil.SetVolume("background", 0.25)
ears.mono(400, 0.25)
assert(outside.volume == 0.25)
GameUtil.SetSoundMute("background", true, false)
local later = loop("600.ogg", "background")
ears.mono(nil, 0.25)
GameUtil.SetSoundMute("background", true)
ears.silence()
assert(GameUtil.GetSoundMute("background"))
GameUtil.SetSoundMute("background", false)
ears.mono(600, 1)
later:Stop(0.5)
voice:Stop(0.5)
GameUtil.SetVolume("background", 1)
wait(0.6)
ears.silence()

-- Many small steps of the volume take no longer than one, nor does the way back from a pause after them.
voice = request("400.wav", "background")
voice:Play(1, 0, true, 0)
for i = 9, 5, -1 do
    wait(0.1)
    GameUtil.SetVolume("background", i / 10)
end
wait(1)
ears.mono(400, 0.5)
driver.pause(true)
driver.pause(false)
wait(1)
ears.mono(400, 0.5)
GameUtil.SetVolume("background", 0)
wait(1)
driver.pause(true)
driver.pause(false)
ears.silence()

-- One that rests while frames go on is heard to its end.
request("400.wav"):Play(0, 0, false, 0, note "rested")
wait(0.5)
driver.pause(true)
wait(2)
driver.pause(false)
ears.mono(400, 1)
heard ""
wait(0.5)
heard "rested:true"

-- A voice keeps nothing of the pool's last sound. It begins with its category's volume once that is set.
voice.minDistance, voice.maxDistance = 2, 3
voice.gameObject:GetComponent("AudioSource").pitch = 2
voice:Stop(0)
voice:SetTimeAt(2)
assert(request("stairs.wav", "fresh") == voice and voice.minDistance == 1 and voice.maxDistance == 80)
voice:Play(0, 0, false, 0)
ears.mono(400, 1)
voice:Stop(0)
GameUtil.SetVolume("fresh", 0.5)
voice = request("400.wav", "fresh")
voice:Play(0, 0, false, 0)
ears.mono(400, 0.5)
voice:Stop(0)

-- After a pause a voice that has a rate dips and comes back, one without keeps its volume.
voice, later = loop("400.wav"), request("600.ogg")
later.volume = 1
later:Play(1, 0, true, 0, note "loop")
units.logged "Loop sound should not be set over callback!"
wait(1.1)
driver.pause(true)
driver.pause(false)
ears.mono(600, 0.2, 0.05)
ears.mono(400, 1)
wait(1)
ears.mono(600, 1)
voice:Stop(0)
later:Stop(0)
heard ""

-- At the limit only a more important sound comes in, and the least important fades out within a second.
GameUtil.SetSoundMaxCount("skill", 2)
voice, later = loop("400.wav", "skill", 100), loop("600.ogg", "skill", 200)
assert(not request("800.wav", "skill", 200))
local winner = loop("800.wav", "skill", 150)
wait(0.4)
ears.mono(600, 0.5, 0.05)
wait(0.5)
ears.mono(600, 0)
ears.mono(400, 1)
voice:Stop(0)
winner:Stop(0)
GameUtil.SetSoundMaxCount("skill", 0)
assert(not request("800.wav", "skill", -5))

-- Five voices a clip. Those that are destroyed while fading or given back leave their places, and call nobody.
local five = {}
for i = 1, 5 do
    five[i] = request("stairs.wav")
    five[i]:Play(0, 0, false, 0, note "gone")
end
assert(not request("stairs.wav"))
for i = 1, 3 do
    five[i]:Stop(3)
    five[i].gameObject:Destroy()
end
pool:GiveBack(five[4])
pool:GiveBack(five[5])
for i = 1, 5 do five[i] = assert(request("stairs.wav")) end
for i = 1, 5 do pool:GiveBack(five[i]) end
wait(4)
heard ""

-- A clip that is missing or damaged ends its voices, but for a loop; later requests are refused.
local file = assert(io.open(ears.folder .. "/" .. ears.path "byte.wav", "rb")):read("*a")
require("write_file")(ears.folder .. "/" .. ears.path "byte.wav", (file:gsub("WAVE", "WAFE")))
for _, name in ipairs{ "missing.wav", "byte.wav" } do
    request(name):Play(0, 0, false, 0, note "failed")
    wait(0.5)
    heard "failed:false"
    assert(not request(name))
end
voice = loop("missing.ogg")
wait(0.5)
assert(voice.IsPlaying)
voice:Stop(0)
driver.log()

-- The clean-up: ten idle voices stay, and no record that has been unused for ten seconds.
local many = {}
for i = 1, 15 do many[i] = request(({ "400.wav", "600.ogg", "800.wav" })[i % 3 + 1], "many") end
for i = 1, 15 do pool:GiveBack(many[i]) end
pool.maxUnusedSoundCount = 0
wait(9)
assert(driver.objects("SoundOne") == 10 and driver.objects("SoundClip") >= 3)
wait(30)
assert(driver.objects("SoundClip") == 0)

units.raises("RequestSound: param 3 must be number [0-255]", GameUtil.RequestSound, "a", "b")
units.raises("SetSoundMute: param 2 must be boolean", GameUtil.SetSoundMute, "ui")
units.logged()
loop("400.wav")   -- the client quits while it plays
driver.wait(5)
