-- Push, shake and focus, by numbers. Frames last 1/8 s.
local u = require("units")
local v, near = u.v, u.close
local eye = GameObject.New("eye")
local lens = eye:AddComponent("Camera")
eye.position, eye.eulerAngles = v(1, 2, 3), v(0, 90, 0)

-- Added and played in one go: up by the square in 1/4 s, a stay of 1/4 s, back evenly in 1/2 s.
local push = eye:AddComponent("ECCameraPush")
assert(not push.enabled)
push:PlayCameraPush(0.25, 0.25, 0.5, 2, 1, 4)
for _, ahead in ipairs({ 1, 4, 4, 4, 3, 2, 1, 0 }) do
    assert(push.enabled)
    driver.wait()
    u.at(eye, 1 + ahead, 2, 3)
end
assert(not push.enabled)
push:PlayCameraPush(0.25, 0, 0, 1, 1, 4)
driver.wait()
u.at(eye, 5, 2, 3)
driver.wait()
u.at(eye, 1, 2, 3)

-- A shake waits, lasts its time by its speed, and keeps to the largest radius from its second frame on.
local shake = eye:AddComponent("ECCameraShake")
local function away() return GameUtil.Distance(eye.position, v(1, 2, 3)) end
assert(shake.camTransform == eye.transform and not shake.enabled)
shake:Play(0.25, 1, 0.25, 50, nil, 2)
driver.wait(2)
assert(away() == 0)
for _, radius in ipairs({ 50, 1, 0.75, 0.5 }) do
    driver.wait()
    assert(away() > 0 and away() <= radius + 1e-4)
end
driver.wait()
assert(away() == 0 and not shake.enabled)
shake:Play(0, 9, 0, 1, nil, 1)
driver.wait()
shake:Play(0, 9, 0, 1, nil, 1)   -- keeps the first one's place
shake:Stop()
assert(away() == 0)

-- The rig and its follow controller share the two references.
local rig = GameUtil.GetMainCamera()
rig.cameraShaker, rig.camMain.cameraPush = shake, push
assert(rig.camMain.cameraShaker == shake and rig.cameraPush == push)

-- A focus isn't disturbed by another, and ends at its beginning.
local focus = ECCameraFocus.Begin(lens, 0.5, 60, 20)
driver.wait(2)
near(lens.fieldOfView, 40)
assert(ECCameraFocus.Begin(lens, 9, 1, 2) == focus and focus.to == 20)
driver.wait()
near(focus.value, 30)
driver.wait()
assert(not focus.isFocusing and lens.fieldOfView == 60)
ECCameraFocus.Begin(lens, 0, 60, 25)
assert(lens.fieldOfView == 25 and not focus.enabled and not focus.isFocusing)

-- The free-fly camera.
local fly = eye:AddComponent("CameraController")
fly.moveSpeed, fly.distance = 8, 10
local function hold(key)
    driver.key(key, true)
    driver.wait()
    driver.key(key, false)
    driver.wait()
end
hold("w")
u.at(eye, 3, 2, 3)   -- a unit by the axis, and one by the key
hold("e")
u.at(eye, 3, 3, 3)
driver.mouse(1, false, 0, 0)
driver.wait()
driver.mouse(1, true, 900, 0)   -- 90 degrees round the point 10 ahead
driver.wait()
u.at(eye, 13, 3, 13)
driver.mouse(1, false, 900, 0)
driver.wait()
driver.mouse(2, true, 900, 40)
driver.wait()
u.at(eye, 13, 3, 15)
u.logged()
