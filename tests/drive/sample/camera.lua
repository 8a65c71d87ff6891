-- The sample's camera: the wheel zooms, a drag turns it without sending the host anywhere, the bridge pulls it in.
--! runner run_sample.cmake
driver.wait(function() return Scene.Find("walker") and Scene.Find("valley") end)
driver.step(0.1)
local host, eye = Scene.Find("walker"), Scene.FindWithTag("MainCamera")
local function distance()
    driver.wait(20)
    return GameUtil.Distance(eye.position, host.position + _Vector3Ctor_(0, 2, 0))
end
assert(math.abs(distance() - 11) < 0.01)
driver.wheel(2)
assert(math.abs(distance() - 8) < 0.01)

local start = host.position
for _, touch in ipairs({ { "began", 100 }, { "moved", 190 }, { "ended", 190 } }) do
    driver.touch(1, touch[1], touch[2], 90)
    driver.wait()
end
assert(math.abs(distance() - 8) < 0.01 and math.abs(eye.eulerAngles.y - 90) < 0.1, "it looks east")
assert(GameUtil.Distance(host.position, start) == 0)

host.position = _Vector3Ctor_(2.5, 0, 17)   -- under the middle arch
assert(distance() < 4)
