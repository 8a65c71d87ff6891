-- Shakes, step by step, and what the rig shows of them.
local units, cameras = require("units"), require("cameras")
local rig, follow, eye, lens, host = cameras.rig, cameras.follow, cameras.eye, cameras.lens, cameras.host
local v, at, near, close = units.v, units.at, units.near, cameras.close

local config = CameraShakeConfig.Instance
local Normal, Round = 0, 1
local function jolts(fields)
    fields.shake_length, fields.amplitude = fields.shake_length or 30, v(1, 2, 3)
    return cameras.record("NormalCameraEffectData", fields)
end
local function circle(fields) return cameras.record("RoundCameraShakeData", fields) end
local function start(type, record, passed, ended)
    config:StopAllShaker()
    eye.position, eye.eulerAngles = v(0, 0, 0), v(0, 90, 0)   -- its right is -z
    config:StartShake(type, lens, host, record, ended, passed or 0, false)
end
-- Steps of 0.1 s; each gives this multiple of the amplitude.
local function gives(...)
    for _, k in ipairs({ ... }) do near(config:PostUpdate(0.1, true), k, 2 * k, 3 * k) end
end

-- Hard jolts go from side to side; the camera moves along the chosen axes only.
for space, moved in pairs({ [0] = v(-3, 0, 1), v(1, 0, 3), v(-1, 0, -3) }) do
    host.eulerAngles = v(0, 180, 0)
    start(Normal, jolts{ frequency = 5, use_smooth = false, FovAmp = 4, is_shake_y = false, coordinate_type = space })
    gives(0, 0, -1)
    at(eye, moved.x, moved.y, moved.z)
    close(lens.fieldOfView, 41)
    gives(0, 0, 1)
    close(lens.fieldOfView, 49)
end

-- Smooth ones are spread; a pause freezes them but they end on time, once.
start(Normal, jolts{ frequency = 5, FovAmp = 4 }, 0, units.note("end"))
gives(-0.5)
close(lens.fieldOfView, 43)
config:SetPauseStateForAllShaker(true)
gives(0)
config:GetCameraShakerByType(Normal):SetPaused(false)
gives(1, 0.5, 0.5, -1, -0.5, -0.5, 1, 0.5)
units.heard("")
gives(0, 0)
units.heard("end")
assert(lens.fieldOfView == 45 and not config.InShakeState)
start(Normal, jolts{ use_self_pause = true, self_pause_frame = 6, use_smooth = false })
gives(-1, 1, 0, 0, 0, 0, 0, 0, 0, 0)
assert(config.InShakeState)

-- Decay: nothing at its very start, then 0.12 by the share that has passed.
start(Normal, jolts{ use_smooth = false, use_decay = true, decay_at = 6, shake_length = 36 })
gives(-1, 0, -1, 0.6, -0.4, 0.3, -0.24, 0.2, -0.12 / 0.7, 0.15, -0.12 / 0.9, 0.12, 0)

-- Random jolts fill the amplitude.
start(Normal, jolts{ use_smooth = false, is_random_factor = true, shake_length = 3000 })
local least, most, inner = 0, 0, 0
for _ = 1, 500 do
    local y = config:PostUpdate(0.1, true).y
    least, most, inner = math.min(least, y), math.max(most, y), inner + (math.abs(y) < 1 and 1 or 0)
end
assert(least >= -2 and least < -1.5 and most <= 2 and most > 1.5 and inner > 100)

-- A circle in four steps, the first of which has passed before the start.
start(Round, circle{ shake_length = 30, time_for_one_round = 12, radius = 2 }, 0.1)
at(eye, 0, -2, -2)
for _, step in ipairs({ { -2, -2 }, { -2, 2 }, { 2, 2 } }) do near(config:PostUpdate(0.1, true), step[1], step[2], 0) end
at(eye, 0, 0, 0)
start(Round, circle{ shake_length = 6, time_for_one_round = 6, radius = 2, use_decay = true })
near(config:PostUpdate(0.1, true), 1, -2, 0)   -- half the angle on half the radius
start(Round, circle{ shake_length = 30, radius = 2 })
gives(0)

-- However a shake ends, its action runs once.
local long = jolts{ frequency = 5 }
for name, finish in pairs({
    replaced = function() config:StartShake(Round, lens, nil, circle{}, nil, 0, false) end,
    noRecord = function() config:StartShake(Normal, lens, nil, nil, error, 0, false) end,
    stopped = function() config:GetCameraShakerByType(Normal):StopShake() end,
}) do
    start(Normal, long, 0, units.note(name))
    config:StartShake(3, lens, nil, long, error, 0, false)
    units.heard("")
    finish()
    units.heard(name)
end
start(Round, long, 0, units.note("wrong kind"))
start(Normal, long, 1e9, units.note("long over"))
start(Normal, jolts{ shake_length = 2e9 }, 1e9, units.note("years"))
units.heard("wrong kind long over years")

-- An action may start the next shake, which gets none of the old one's passed time.
local function chain() config:StartShake(Normal, lens, nil, long, units.note("chained"), 0, false) end
start(Normal, long, 5, chain)
gives(-0.5)
start(Normal, long, 0, chain)
units.heard("chained")
config:GetCameraShakerByType(Round):StartShake(lens, nil, circle{ shake_length = 30 }, nil, 0, false)
units.heard("chained")
local function forever() config:StartShake(Normal, lens, nil, long, forever, 0, false) end
forever()
config:StartShake(Round, lens, nil, circle{ shake_length = 30 }, nil, 0, false)
assert(not config:GetCameraShakerByType(Normal).IsShaking and config:GetCameraShakerByType(Round).IsShaking)

-- The rig leaves a preview's shake alone.
config:StartShake(Normal, lens, nil, long, nil, 0, true)
driver.wait(20)
near(config:PostUpdate(0.1, false), -0.5, -1, -1.5)

-- On screen: the offset in the rig's axes (it looks along -x), and the glide back.
for _, glides in ipairs({ false, true }) do
    rig:StartCameraShake(Normal, host, jolts{ use_smooth = false, shake_length = 3, lerp_over = glides }, 0)
    driver.wait()
    near(rig.camShakeOffset, -1, -2, -3)
    at(eye, 9, -0.5, -1)
    driver.wait()
    local left = glides and 1 - 0.1 / 0.33 or 0
    at(eye, 6 + 3 * left, 1.5 - 2 * left, -left)
end
driver.wait(4)

-- The plain shaker shows after the rig, doesn't age in a pause, and ends.
local plain = CameraShakeMgr.Instance
local reused = jolts{ frequency = 20, FovAmp = 4, coordinate_type = 2 }
plain:StartShake(lens, host, reused, 0.75)
reused.amplitude = v(0, 0, 0)   -- it keeps the amplitude of its start
driver.wait()
at(eye, 5, -0.5, -3)
close(lens.fieldOfView, 41)
plain:SetPaused(true)
driver.wait(10)
plain:SetPaused(false)
driver.wait()
at(eye, 7, 3.5, 3)
host.position = v(0, 0, 9)
driver.wait()
assert(not plain.IsShaking and lens.fieldOfView == 45)
at(eye, 6, 1.5, 9)

-- It leaves a camera in its place on what carries it, and turned as it is, also when a second one begins during the first.
local cart, mounted = GameObject.New("cart"), GameObject.New("mounted")
mounted.parent = cart
lens = mounted:AddComponent("Camera")
for _ = 1, 2 do
    plain:StartShake(lens, nil, jolts{ frequency = 20, FovAmp = 4, shake_length = 6 }, 0)
    driver.wait()
end
cart.position, mounted.eulerAngles = v(5, 0, 0), v(0, 90, 0)
driver.wait(2)
assert(not plain.IsShaking and lens.fieldOfView == 60)
at(mounted, 5, 0, 0)
units.faces(mounted, 90)
units.logged()
