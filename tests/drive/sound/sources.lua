-- Audio sources: formats, places, streams, the clock, and more of them than the library has.
local units, ears = require("units"), require("ears")
local v, nan = units.v, 0 / 0

local function play(name, fields)
    local source = GameObject.New(name):AddComponent("AudioSource")
    source.clip = ears.clip(name)
    for field, value in pairs(fields or {}) do source[field] = value end
    source:Play()
    return source
end

for name, hertz in pairs{ ["400.wav"] = 400, ["600.ogg"] = 600, ["800.wav"] = 800, ["byte.wav"] = 400, ["float.wav"] = 400 } do
    local source = play(name)
    ears.mono(hertz, 1)
    driver.wait(math.floor(source.clip.length * 20 + 0.5) - 4)
    assert(source.isPlaying, name)
    driver.wait(2)
    assert(not source.isPlaying, name)
end
for _, name in ipairs{ "stereo.wav", "stereo.ogg" } do
    local source = play(name)
    ears.sides(400, 1, 0)
    ears.sides(600, 0, 1)
    source.spatialBlend = 1
    ears.mono(600, 0.5)
    source:Stop()
end

local source = play("400.wav", { loop = true, volume = 0.5 })
local object = source.gameObject
driver.timescale(0)
driver.wait(30)
ears.mono(400, 0.5)
driver.timescale(1)
source.mute = true
ears.silence()
source.mute, source.volume, source.pitch = false, 1, 2
ears.mono(800, 1)
source.pitch = 1

-- It is heard from the origin, then from the main camera, then from the listener.
source.spatialBlend, source.minDistance, source.maxDistance = 1, 2, 12
object.position = v(-2, 0, 0)
ears.sides(400, 1, 0)
object.position = v(7, 0, 0)
ears.sides(400, 0, 0.5)
local eye = GameObject.New("eye")
eye.tag, eye.eulerAngles = "MainCamera", v(0, 180, 0)
eye:AddComponent("Camera")
ears.sides(400, 0.5, 0)
local head = GameObject.New("head")
head.position = v(7, 0, -12)
head:AddComponent("SoundListener")
ears.sides(400, 0.5, 0)
head:AddComponent("AudioListener")
ears.silence()
source.spatialBlend = 0.25
ears.mono(400, 0.75)

source.spatialBlend, object.position = 1, v(nan, 0, 0)
ears.silence()
source.spatialBlend, source.pitch, source.time, source.volume = 0, nan, nan, nan
ears.silence()
source.pitch, source.volume = 1, 1
ears.mono(400, 1)
object:SetActive(false)
ears.silence()
object:SetActive(true)
assert(not source.isPlaying)
source.playOnEnable = true
object:SetActive(false)
object:SetActive(true)
ears.mono(400, 1)
object:Destroy()
driver.wait()
ears.silence()

-- Seeking and pausing, in a decoded clip and in a streamed one.
for second, case in pairs{ [0] = { "short_stairs.wav", ears.ahead }, { "long_stairs.ogg", 1 } } do
    local name, level = unpack(case)
    source = play(name, { time = second + 1 })
    ears.sides(600 + 200 * second, level, level)
    source.time = second + 0.5
    driver.pause(true)
    driver.wait(40)
    ears.silence()
    driver.pause(false)
    ears.sides(400 + 200 * second, level, level)
    assert(math.abs(source.time - second - 0.65) < 0.01, source.time)
    driver.step(1)
    driver.wait(math.floor(source.clip.length) - second - 1)
    assert(source.isPlaying)
    driver.wait()
    assert(not source.isPlaying)
    driver.step(0.05)
end

-- A stream loops without a gap.
source = play("long_stairs.ogg", { loop = true, time = 11.7 })
for _ = 1, 5 do assert(ears.listen(nil, 0.05) > 0.97) end
ears.sides(400, 1, 1)
assert(math.abs(source.time - 0.35) < 0.01, source.time)
source:Stop()

-- Voices of one clip share what is decoded: the first plays over and over, others begin before it, in it and beyond.
local first = play("stairs.ogg", { loop = true })
driver.wait(25)
for _, time in ipairs{ 0, 2.25, 3.6 } do play("stairs.ogg", { time = time }) end
for _, hertz in ipairs{ 1000, 400, 600, 800 } do ears.mono(hertz, 1) end
driver.wait(70)
ears.mono(600, 1)
first:Stop()
ears.silence()

-- A start in the middle of a frame: half of the tenth of a second is heard.
source.clip, source.loop = ears.clip("400.wav"), false
source:PlayAt(AudioSource.clock + 1.075)
assert(ears.listen(nil, 0.95) < 0.002 and source.isPlaying)
ears.mono(400, 0.75, 0.01)
driver.wait(20)
assert(not source.isPlaying)

-- One that is to start in the middle of its clip is silent until then.
source.clip = ears.clip("stairs.wav")
source.time = 1.25
source:PlayAt(AudioSource.clock + 0.3)
ears.silence()
assert(source.time == 1.25)
driver.wait(3)
ears.mono(600, 1)
source:Stop()

-- The least important run on in silence: one comes in where it would be, another ends on time.
local crowd = {}
for i = 1, 300 do crowd[i] = play("400.wav", { loop = true, volume = 0, priority = 10 }) end
local late, unheard, first = play("stairs.wav"), play("400.wav"), play("800.wav", { priority = 0 })
ears.mono(800, 1)
ears.mono(400, 0)
driver.wait(13)
assert(unheard.isPlaying)
driver.wait(2)
assert(not unheard.isPlaying)
for _, other in ipairs(crowd) do other:Stop() end
ears.mono(600, 1)
units.logged()
