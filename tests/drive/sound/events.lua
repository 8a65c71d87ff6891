-- Sound events: posts, stops, parameters and the pool of emitters.
local units, ears = require("units"), require("ears")
local note, heard = units.note, units.heard
local man = SoundEventMan.Instance
local function wait(seconds) driver.wait(math.floor(seconds * 20 + 0.5)) end
local function idle() return man.gameObject:FindChild("unused SoundOne").childCount end
man:LoadBank("tones")
driver.wait()
assert(idle() == 50)

-- One call, when the last of its sounds has ended; it may start the next.
local id = man:PlaySound("PLAY_BOTH", function()
    note "both"()
    man:PlaySound("play_once", note "next")
    error("on purpose")
end)
man:MarkSoundOneToBgm(id)
ears.mono(400, 0.5)
ears.mono(600, 1)
wait(1.5)
heard ""
assert(man:GetBgmSoundOne().PlayingID == id and idle() == 49)
wait(0.4)
heard "both"
units.logged "on purpose"
assert(not man:GetBgmSoundOne())
ears.mono(400, 1)
wait(1)
heard "next"
assert(idle() == 50 and #man:GetSoundOneList() == 0)

-- What was never posted never calls back, also when its emitter is used again.
assert(man:PlaySound("unknown", note "unknown") == 0 and man:PlaySound("", note "empty") == 0)
wait(3)
assert(idle() == 50)
man:PlayEventSound("sound/ui/once.bnk")
ears.mono(400, 1)
wait(4)
heard ""
assert(idle() == 50)

-- A stop event fades the sound of its own emitter; the late notice of that doesn't end the emitter's next sound.
id = man:PlaySound("Play_loop", note "loop")
local emitter = man:GetSoundOneByPlayingID(id)
wait(0.2)
man:StopSound(id, "Stop_loop")
heard ""
assert(not man:GetSoundOneByPlayingID(id))
driver.wait()
heard "loop"
id = man:PlaySound("Play_curve", note "curve")
assert(man:GetSoundOneByPlayingID(id) == emitter)
wait(0.3)
ears.mono(800, 0.5, 0.06)
wait(1)
ears.mono(800, 0)
heard ""

-- Parameters: the object's own before the global one, held outside their points, multiplied.
ears.mono(400, 1)
for _, case in ipairs{ { "near", 5, 0.75 }, { "NEAR", 99, 0 }, { "near", 0 / 0, 0 }, { "near", -1, 1 }, { "half", 1, 0.5 },
    { "near", 15, 0.125, emitter.gameObject }, { "near", 0, 0.125 } } do
    man:SetRTPCValue(case[1], case[2], case[4])
    ears.mono(400, case[3])
end
man:StopSound(id, "no such stop")
ears.silence()
heard "curve"

-- The emitter's own stop fades over its transition; a stop for everywhere reaches other emitters, a plain one doesn't.
id = man:PlaySound("Play_loop", note "faded")
man:GetSoundOneByPlayingID(id).transitionDuration = 1000
man:PlaySound("Stop_loop")
wait(0.5)
ears.mono(800, 1)
man:StopSound(id)
wait(0.35)
ears.mono(800, 0.5, 0.06)
assert(man:GetSoundOneByPlayingID(id))
man:PlaySound("Stop_loops")
ears.silence()
heard "faded"

-- Given back by a script and taken again at once; destroyed in the middle.
id = man:PlaySound("Play_loop", note "old")
emitter = man:GetSoundOneByPlayingID(id)
man:GiveBack(emitter)
emitter.transitionDuration = 1000
local newer = man:PlaySound("Play_bgm", note "new")
ears.mono(nil, 1)
assert(not man:GetSoundOneByPlayingID(id) and man:GetSoundOneByPlayingID(newer) == emitter and #man:GetSoundOneList() == 1)
assert(emitter.transitionDuration == 0)
emitter.gameObject:Destroy()
driver.wait()
ears.silence()
wait(3)
heard ""
assert(#man:GetSoundOneList() == 0)

-- In the world, heard by the listener of events; and with a bank of its own for as long as it plays.
GameObject.New("ears"):AddComponent("SoundListener").gameObject.position = units.v(10, 0, 0)
man:PlayManageEventSoundByPosCallback("a/placed.x", 3, 0, 0, note "placed")
ears.sides(400, 0.5, 0)
wait(1)
heard "placed"
man:PlayEventSoundWithBank("a/own.x")
ears.mono(400, 1)
wait(1)
assert(man:PlaySound("play_own") == 0)

-- What fades out on an emitter stays where it was when the next sound takes that, which knows nothing of its parameters.
local function place(event, x)
    id = man:PlaySound(event)
    emitter = man:GetSoundOneByPlayingID(id)
    emitter.gameObject.position = units.v(x, 0, 0)
    return emitter
end
local first = place("play_placed", 3)
man:SetRTPCValue("near", 20, first.gameObject)
driver.wait(2)
man:StopSound(id, "Stop_placed")
driver.wait(2)
assert(place("Play_bgm", 12) == first)
ears.sides(400, 0.4, 0, 0.06)
man:StopSound(id)
wait(1)
assert(place("Play_curve", 0) == first)
ears.mono(400, 0.5)
man:StopSound(id)

-- What is posted while the application is paused, but its frames go on, ends in time and isn't heard afterwards.
driver.pause(true)
for _ = 1, 9 do man:PlaySound("play_once", note "away") end
man:StopSound(man:PlaySound("Play_loop"), "Stop_loop")
wait(0.9)
heard ""
wait(0.2)
heard(("away "):rep(9):sub(1, -2))
driver.pause(false)
ears.silence()

emitter = man:GetEventSoundObject()
for name, mix in pairs{ Army_attack_sword_hit = "rtpc_army_hit", Army_skill_a = "rtpc_army_skill", ui_hit = "",
    Hero_skill_fire = "rtpc_hero_skill", Hero_skill_hit = "rtpc_hero_hit", army_attack_x = "" } do
    emitter.event_name = name
    assert(emitter.MixAudioRTPCName == mix, name)
end
for path, event in pairs{ click = "click", ["/a.bnk"] = "/a.bnk", ["a.b/c"] = "a.b/c", ["a/.x"] = "play_", ["a/b.c.d"] = "play_b" } do
    assert(man:RemoveZ3kextStr(path) == event, path)
end
assert(SoundEventMan.GetEventItemNameByPath("a\\b\\c", 1) == "c" and SoundEventMan.GetEventItemNameByPath("a\\b") == "a\\b")
units.logged()
man:PlaySound("Play_loop")   -- the client quits while it plays
driver.wait(2)
