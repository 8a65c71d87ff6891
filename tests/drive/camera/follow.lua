-- The follow controller: its pose, limits, collision, and the fingers.
local units, cameras = require("units"), require("cameras")
local rig, follow, eye, lens, host = cameras.rig, cameras.follow, cameras.eye, cameras.lens, cameras.host
local v, at, near, close = units.v, units.at, units.near, cameras.close

for _, case in ipairs({ { 1, 0, 0, 360 }, { 0, 0, 1, 90 }, { -1, 0, 0, 180 }, { 0, 0, -1, 270 }, { 0, 5, 0, 180 },
                        { 1, 9, 1, 45 }, { -1, 0, 1, 135 }, { -1, 0, -1, 225 }, { 1, 0, -1, 315 } }) do
    close(MainCameraController.GetDegree(v(unpack(case))), case[4])
end
for _, case in ipairs({ { 350, 10, 20 }, { 10, 350, -20 }, { 0, 180, 180 }, { 180, 0, -180 }, { -720, 181, -179 } }) do
    close(follow:GetDeltaDegRotTo(case[1], case[2]), case[3])
end
close(MainCameraController.CalPitch(v(1, -1, 0)), -45)

-- On the +z side, 30 degrees up; the offset shifts it along its right (-x) and its level forward (-z).
OnYawChanged = units.note("yaw")
follow.targetYaw, follow.targetPitch, follow.targetOffset = 90, 30, v(1, 2, 0.5)
units.heard("yaw:90")
follow:ForcePosition()
driver.wait()
at(eye, -1, 5, 3 * math.sqrt(3) - 0.5)
near(eye.forward, 0, -0.5, -math.sqrt(3) / 2)
close(follow.CameraEulerY, 180)
follow.targetOffset = v(0, 1, 0)

-- Smoothing, each at its own rate.
driver.step(0.02)
host.position = v(10, 0, 0)
follow.targetYaw, follow.targetPitch, follow.defaultFollowDistance = 0, 0, 10
driver.wait()
near(follow.CurrentTargetPosition, 3, 0, 0)
near(v(follow.yawDegree, follow.pitchDegree, follow.distance), 72, 24, 6.48)
follow:StopYawLerp()
close(follow.targetYaw, 72)
units.heard("yaw:0")

-- Turns take the shorter way.
OnYawChanged = function() end
host.position = v(0, 0, 0)
for side, yaw in pairs({ Forward = 90, Backward = -90, Left = 180, Right = 0 }) do
    follow.yawDegree = 10
    follow["FollowTarget" .. side](follow, 20)
    near(v(follow.targetYaw, follow.targetPitch, 0), yaw, 20, 0)
end

-- Limits.
follow.targetPitch = 80
assert(follow.targetPitch == 75)
follow.targetPitch = -5
assert(follow.targetPitch == 0, "until minPitch is set")
follow.minPitch, follow.maxPitch = -120, 120
driver.wait()
assert(follow.minPitch == -89 and follow.maxPitch == 89)
follow.minFollowistance = 12
assert(follow.defaultFollowDistance == 12 and follow.maxFollowDistance == 10)
follow.minFollowistance = 0
assert(follow.defaultFollowDistance == 10)

-- A wall on the +x side.
follow.targetYaw, follow.targetPitch, follow.defaultFollowDistance = 0, 0, 6
follow:ForcePosition()
local wall = GameObject.CreatePrimitive(Primitive.Cube)
local function standsAt(x)
    follow:ForcePosition()
    at(follow.transform, x, 1, 0)
end
wall.position, wall.layer = v(3.5, 0, 0), 8
standsAt(6)
follow.raycastLayer = 2 ^ 8
standsAt(3)
wall.position = v(1.5, 0, 0)
standsAt(2)
close(follow:CalDisAfterCollision(v(6, 1, 0), v(0, 0, 0), false), 1)
close(follow:CalDisAfterCollision(v(6, 1, 0), v(0, 0, 0), true), 10)
follow.lockZoom = true
standsAt(6)

-- A drag turns by its pixels, and not while the finger rests.
local function drag()
    for _, touch in ipairs({ { "began", 100, 100 }, { "moved", 120, 95 }, { "moved", 130, 90 }, { "ended", 130, 90 } }) do
        driver.touch(1, unpack(touch))
        driver.wait(2)
    end
    near(v(follow.targetYaw, follow.targetPitch, 0), -30, 10, 0)
end
drag()
follow.lockYaw, follow.lockPitch, OnYawChanged = true, true, error
drag()
follow.lockYaw, follow.lockPitch, rig.CanTouchDrag = false, false, false
drag()

-- A spread of 15 pixels in 0.02 s is 3 units, also under lockZoom.
local function pinch()
    for _, touch in ipairs({ { "began", 100 }, { "moved", 85 }, { "ended", 85 } }) do
        driver.touch(1, touch[1], touch[2], 50)
        driver.touch(2, touch[1], 200, 50)
        driver.wait()
    end
    driver.wait()
    close(follow.defaultFollowDistance, 3)
end
pinch()
rig.CanTouchZoom = false
pinch()

-- The free view gives the offset back.
follow.yawDegree = 90
follow:FreeView(true, 5, 5)
near(follow.targetOffset, 0, 1, 0)
follow:FreeView(true, 1, 2)
near(follow.targetOffset, -20, 1, 10)
follow:FreeView(false, 0, 0)
near(follow.targetOffset, 0, 1, 0)

-- The minimap viewer parks the rig until scripts say otherwise.
OnYawChanged = function() end
follow.targetYaw, follow.targetPitch = 0, 0
standsAt(3)
local viewer = GameObject.New("minimap"):AddComponent("MainCameraMinimapViewer")
assert(MainCameraMinimapViewer.instance == viewer and MainCameraTouchCtl.instance == nil)
viewer.dragBeginPosToWorld, viewer.DetectState = v(100, 7, 200), true
driver.wait()
at(eye, 100, 1, 200)
viewer.DetectState = false
driver.wait(3)
at(eye, 100, 1, 200)
follow.minimapViewState = false
driver.wait()
at(eye, 3, 1, 0)
units.logged()
