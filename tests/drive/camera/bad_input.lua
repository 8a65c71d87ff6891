-- Whatever numbers scripts give and whatever they destroy, the frame goes on and the picture comes back.
local units, cameras = require("units"), require("cameras")
local rig, follow, eye, lens, host = cameras.rig, cameras.follow, cameras.eye, cameras.lens, cameras.host
local v, at, near, close = units.v, units.at, units.near, cameras.close

local fuzz = require("fuzz")
local numbers = { 0, -1, 0.5, 3, 40, 1e-30, 1e9, -1e9, 1e20, 3e38, math.huge, -math.huge, 0 / 0 }
local function any() return numbers[fuzz.random(#numbers)] end
local function flag() return fuzz.random(2) == 1 end

local boss = GameObject.New("boss")
boss.position = v(0, 2, 10)
rig.camBoss.player, rig.camBoss.target, rig.camBoss.fov = host.transform, boss.transform, 45

local function shake()
    local kind = fuzz.random(2) - 1
    local record = kind == 0 and cameras.record("NormalCameraEffectData", {
        frequency = any(), amplitude = v(any(), any(), any()), FovAmp = any(), coordinate_type = any(),
        use_smooth = flag(), is_random_factor = flag(),
    }) or cameras.record("RoundCameraShakeData", { time_for_one_round = any(), radius = any() })
    record.shake_length, record.decay_at, record.use_decay, record.lerp_over = fuzz.random(12) - 3, any(), flag(), flag()
    if kind == 0 and flag() then return CameraShakeMgr.Instance:StartShake(lens, nil, record, any()) end
    rig:StartCameraShake(kind, nil, record, any())
end

local settings = { "targetYaw", "targetPitch", "yawDegree", "distance", "defaultFollowDistance", "fov", "followSpeed",
                   "zoomSpeed", "RestLerpTime" }
for round = 1, fuzz.rounds(300) do
    rig.camMode = round % 2 * 2
    local name = settings[fuzz.random(#settings)]
    local good = name == "RestLerpTime" and 0 or follow[name]
    follow[name] = any()
    shake()
    driver.wait(5)
    assert(not CameraShakeConfig.Instance.InShakeState and not CameraShakeMgr.Instance.IsShaking)
    follow[name] = good
    rig.CurCam:ForcePosition()
    driver.wait(5)
    if rig.camMode == 0 then at(eye, 6, 1.5, 0) else at(eye, 0, 2, -2) end
    units.faces(eye, rig.camMode == 0 and 270 or 0)
    assert(math.abs(lens.fieldOfView) < math.huge)
    lens.fieldOfView = 45   -- the way back from a huge one is long
end

-- The camera goes in the middle of a shake, and in the shake's end action.
rig.camMode = 0
local record = cameras.record("NormalCameraEffectData", { shake_length = 3, amplitude = v(1, 1, 1) })
rig:StartCameraShake(0, host, record, 0)
lens:DestroyImmediate()
CameraShakeConfig.Instance:PostUpdate(0.05, true)
driver.wait(2)
rig.camera = eye:AddComponent("Camera")
CameraShakeConfig.Instance:StartShake(0, rig.camera, host, record, function() rig.camera:DestroyImmediate() end, 0, false)
driver.wait(3)
assert(rig.camera == nil)

-- The target, the boss, and the rigs themselves.
rig.camera = eye:AddComponent("Camera")
local motion = boss:AddComponent("BossCamMotion")
motion:RegisterOnMotionEnd(units.note("end"))
motion:StartMotion(boss.transform, v(0, 0, 0), 10, 2, 1, 1, 1, 0)
host:Destroy()
for mode = 0, 3 do
    rig.camMode = mode
    rig.CurCam.enable = true
    rig.CurCam.transform.gameObject:Destroy()
    driver.wait(2)
    for _, touch in ipairs({ "X", "Y", "Zoom" }) do rig.CurCam["OnSetTouchDelta" .. touch](rig.CurCam, 1) end
    rig.CurCam:ForcePosition()
end
units.heard("end")
units.logged()
