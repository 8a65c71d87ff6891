-- While the joystick is held, the follow controller only keeps a locked transform on the screen.
local units, panels, cameras = require("units"), require("panels"), require("cameras")
local follow, eye = cameras.follow, cameras.eye
function GUIJoystickPress() end
function GUIJoystickValueChange() end

assert(follow.joystick == nil)
local _, stick = panels.joystick()
assert(follow.joystick == stick and cameras.rig.camThirdView.joystick == stick)
driver.wait()

-- The screen reaches 36.4 degrees to each side: steps of 7 until the foe is more than 10 inside its edge.
local foe = GameObject.New("foe")
foe.position = units.v(0, 0, 1000)
panels.press(250, 200)
follow.AutoRotateYaw, follow.LockTrans = true, foe.transform
driver.wait(30)
units.faces(eye, 340)
follow.fov, follow.YawThreshold = 25, 5   -- 21.5 degrees to each side
driver.wait(60)
units.faces(eye, 354)
panels.release(250, 200)
driver.wait(30)
units.faces(eye, 0)

-- Towards the lock position it turns without the delay.
follow:UnLockTarget()
cameras.host.position = units.v(-50, 0, 0)
panels.press(250, 200)
follow.autoRotate = true
driver.wait()
units.faces(eye, 7)
units.logged()
