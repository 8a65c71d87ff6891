--! options --lua @DRIVE@/effects/lua
-- Particle systems and trails by themselves: their counts over time, and their pixels.
local stage = require("stage")
local V, seen = stage.V, stage.seen
local black, white = "0 0 0", "255 255 255"
local paint = GameUtil.SyncLoad("arts/paint.mat.z3kext")
local function pair(least, most) return { x = least, y = most or least } end
local function burst(time, count)
    local made = ParticleBurst.ParticleBurst()
    made.time, made.count = time, count
    return made
end

local object, system
local function make(settings)
    if object then object:DestroyImmediate() end
    object = GameObject.New("system")
    system = object:AddComponent("ParticleSystem")
    object:AddComponent("ParticleRenderer").sharedMaterial = paint
    system:Stop()
    system.rate, system.speed, system.size = 0, pair(0), pair(2)
    for name, value in pairs(settings) do system[name] = value end
end

-- A burst at 0 waits for the first step; bursts come again in every run, and the end begins anew.
make{ duration = 1, bursts = { burst(0, 3), burst(0.5, 2) } }
system:Play()
system:Simulate(0)
system:Play()
assert(system.particleCount == 0 and system.isPlaying)
driver.wait()
assert(system.particleCount == 3)
system:Play()
driver.wait(65)
assert(system.particleCount == 8)
make{ duration = 0.5, loop = false, rate = 21, lifetime = pair(1) }
system:Play()
driver.wait(45)
assert(system.particleCount == 10 and system.isPlaying)
driver.wait(50)
assert(system.particleCount == 0 and not system.isPlaying)
system:Play()
driver.wait(15)
system:Stop()
driver.wait(15)
assert(system.particleCount == 5 and not system.isPlaying)

-- Emitted ones move without a play: 4 a second to the right, and falling by 3 in the first second.
make{ emission = false, maxParticles = 2, shape = 1, coneAngle = 0, speed = pair(4), gravity = 6 }
object.eulerAngles = V(0, 90, 0)
system:Emit(5)
driver.wait(60)
assert(system.particleCount == 2 and seen(4, -3) == white and seen(4.8, -2.2) == white and seen(5.2, -3) == black)

-- The same time gives the same particles, which stand.
make{ rate = 30, speed = pair(1, 8), size = pair(1, 3) }
local function row()
    driver.wait()
    local pixels = {}
    for x = -9, 9, 0.5 do pixels[#pixels + 1] = seen(x, 2) end
    return table.concat(pixels)
end
system:Simulate(1.01)
local first = row()
system:Simulate(2, true, false)
assert(system.particleCount == 90 and row() ~= first)
system:Simulate(1.01)
driver.wait(20)
assert(row() == first and system.particleCount == 30)

-- Spaces and scaling modes, for a particle of width 2 whose system has the scale 2 below a parent of scale 2.
local parent = GameObject.New("parent")
parent.localScale = V(2, 2, 2)
for _, case in ipairs{ { 0, false, 4, 4 }, { 1, false, 4, 2 }, { 2, false, 4, 1 }, { 0, true, 0, 4 } } do
    local mode, worldSpace, x, half = unpack(case)
    make{ scalingMode = mode, worldSpace = worldSpace }
    object.parent = parent
    object.localScale = V(2, 2, 2)
    system:Emit(1)
    object.position = V(4, 0, 0)
    driver.wait()
    assert(seen(x - half + 0.2, 0) == white and seen(x - half - 0.2, 0) == black, mode)
end

-- At the scale 0 it rests. From the side it still faces the camera.
system.lifetime = pair(0.5)
system:Clear()
system:Emit(1)
parent.localScale = V(0, 0, 0)
driver.wait(60)
assert(system.particleCount == 1 and seen(4, 0) == black)
parent.localScale = V(2, 2, 2)
stage.eye.position, stage.eye.eulerAngles = V(20, 0, 0), V(0, -90, 0)
driver.wait()
assert(seen(3, 3) == white)
stage.eye.position, stage.eye.eulerAngles = V(0, 0, -20), V(0, 0, 0)

-- Colour and size follow the age.
make{ lifetime = pair(2), color = Color.Color(1, 1, 0, 1), size = pair(8) }
system.colorOverLife = Gradient.Gradient{ GradientStop.GradientStop(0, Color.Color(1, 0, 1, 1)),
                                          GradientStop.GradientStop(1, Color.Color(1, 0.8, 1, 1)) }
system.sizeOverLife = Curve.Curve{ CurveKey.CurveKey(0, 1), CurveKey.CurveKey(1, 0) }
system:Emit(1)
driver.wait(60)
assert(seen(1.8, 0) == "255 102 0" and seen(2.2, 0) == black, seen(1.8, 0))

-- In thick fog a blended particle has the fog's colour, and an added one is gone.
make{}
system:Emit(1)
SceneSettings.fog, SceneSettings.fogDensity, SceneSettings.fogColor = true, 10, Color.Color(0, 0, 1, 1)
driver.wait()
assert(seen(0, 0) == "0 0 255")
object:GetComponent("ParticleRenderer").sharedMaterial = GameUtil.SyncLoad("arts/light.mat.z3kext")
driver.wait()
assert(seen(0, 0) == black)
SceneSettings.fog = false
driver.wait()
assert(seen(0, 0) == white)

-- Under "Lit" a particle is a surface that faces the camera.
SceneSettings.ambientMode, SceneSettings.ambientLight = 3, Color.Color(0, 0, 0.2, 1)
object:GetComponent("ParticleRenderer").material.shader = "Lit"
local sun = GameObject.New("sun")
sun:AddComponent("Light").color = Color.Color(0.8, 0, 0, 1)
for yaw, color in pairs{ [0] = "204 0 51", [60] = "102 0 51", [180] = "0 0 51" } do
    sun.eulerAngles = V(0, yaw, 0)
    driver.wait()
    assert(seen(0, 0) == color, seen(0, 0))
end

-- Whatever a number is, the frame goes on, and the picture is back when the number is.
for _, name in ipairs{ "duration", "simulationSpeed", "rate", "gravity", "coneAngle", "maxParticles", "lifetime", "speed",
                       "size", "shapeSize" } do
    for _, bad in ipairs{ 0, -1, 1e-30, 1e30, math.huge, 0 / 0 } do
        make{ rate = 60, lifetime = pair(0.1), maxParticles = 5, shape = 1, bursts = { burst(0, 1) } }
        local good = system[name]
        system[name] = type(good) == "table" and V(bad, bad, bad) or bad
        system:Simulate(bad)
        system:Play()
        driver.wait(2)
        seen(0, 0)
        system[name] = good
        driver.wait(10)
        assert(seen(0, 0) == white, name .. " " .. bad)
    end
end

-- A trail narrows from its object to where that was half a second ago, and shrinks to nothing behind one that stands.
make{}
local trail = object:AddComponent("TrailRenderer")
trail.sharedMaterial, trail.time, trail.startWidth, trail.endWidth = paint, 0.5, 4, 0
for step = -30, 30 do
    object.position = V(step / 5, 0, 0)
    driver.wait()
end
assert(seen(5.8, 1.7) == white and seen(3, 0.8) == white and seen(3, 1.2) == black and seen(-0.5, 0) == black)
driver.wait(15)
assert(seen(2.5, 0) == black and seen(5, 0) == white)
driver.wait(16)
assert(seen(5.8, 0) == black)
