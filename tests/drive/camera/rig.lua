-- The rig moves the engine's camera onto the current controller's pose, and converts between world and screen.
local units, cameras = require("units"), require("cameras")
local rig, follow, eye, lens, host = cameras.rig, cameras.follow, cameras.eye, cameras.lens, cameras.host
local v, at, near, close = units.v, units.at, units.near, cameras.close

-- A blend covers 1/5, 1/4, 1/3, 1/2 and the rest: equal steps.
host.position = v(0, 0, 10)
follow:ForcePosition()
follow.RestLerpTime = 0.5
for step = 1, 5 do
    driver.wait()
    at(eye, 6, 1.5, 2 * step)
end
close(follow.RestLerpTime, 0)
follow.RestLerpTime = -1
assert(follow.RestLerpTime == 0)

-- It turns, too.
follow.targetYaw = 90
follow:ForcePosition()
follow.RestLerpTime = 0.2
driver.wait()
units.faces(eye, 225)
driver.wait()
units.faces(eye, 180)

-- The field of view eases by the engine's time, and ends exactly.
driver.step(0.02)
lens.fieldOfView = 60
driver.wait()
close(lens.fieldOfView, 59.1)
driver.wait(130)
assert(lens.fieldOfView == 45)
GameUtil.SetCamMainFov(45.005)
driver.wait()
assert(lens.fieldOfView == 45 and GameUtil.GetCamMainFov() == follow.fov and follow.fov > 45)

-- Only another mode snaps; an unknown one keeps the controller.
host.position = v(0, 0, 0)
rig.camMode = 0
at(follow.transform, 0, 1.5, 16)
rig.camMode = 7
assert(rig.camMode == 7 and rig.CurCam == follow)
at(follow.transform, 0, 1.5, 6)
rig:SetCameraModeEasing(1)
assert(rig.CurCam == rig.camThirdView)
at(rig.CurCam.transform, 0, 30.2, 0)
rig.enabled = false
driver.wait()
at(eye, 0, 1.5, 16)
rig.enabled = true
driver.wait()
at(eye, 0, 30.2, 0)

-- Straight down from 10 units, 90 degrees wide: half the screen's height is 10 units of ground.
rig.enabled = false
driver.resize(1280, 720)
eye.position, eye.eulerAngles, lens.fieldOfView = v(0, 10.5, 0), v(90, 0, 0), 90
local x, y, depth = GameUtil.WorldPosToScreenPos(rig, host)
near(v(x, y, depth), -320, -180, 10.5)
units.raises("Lua traceback:", GameUtil.WorldPosToScreenPos, 1, host)
units.raises("Lua traceback:", GameUtil.WorldPosToScreenPos, rig, nil)
units.raises("GameObject", GameUtil.WorldPosToScreenPos, rig, rig)

local ground = GameObject.CreatePrimitive(Primitive.Cube)
ground.localScale = v(100, 1, 100)
near(GameUtil.GetWorldPosFromClickPos(), 0, 0, 0)
ground.layer = LayerMask.NameToLayer("Terrain")
near(GameUtil.GetWorldPosFromClickPos(), -160 / 9, 0.5, -10)   -- no finger: the lower left corner
driver.touch(1, "began", 820, 360)
driver.wait()
near(GameUtil.GetWorldPosFromClickPos(), 5, 0.5, 0)
driver.touch(1, "ended", 820, 360)
driver.device{ type = DeviceType.Desktop }
driver.mouse(1, true, 640, 720)
driver.wait(2)
near(GameUtil.GetWorldPosFromClickPos(), 0, 0.5, 10)

eye.tag = ""
near(GameUtil.GetWorldPosFromClickPos(), 0, 0, 0)
near(v(GameUtil.WorldPosToScreenPos(rig, host)), 0, 0, 0)
units.logged()
