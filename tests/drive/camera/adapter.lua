-- The adapter names its object once, refuses an aspect that is none, and notices its camera's picture.
local object = GameObject.New("eye")
object:AddComponent("Camera")
local adapter = object:AddComponent("CameraAdapter")
adapter.Aspect = 2
adapter.Aspect = 0
adapter.Aspect = -1
assert(adapter.Aspect == 2)

adapter.NeedUpdateRect = true
driver.log()
driver.wait(2)
local lines = driver.log()
assert(#lines == 1 and lines[1].text == "CameraAdapter :eye")
driver.pixel(0, 0)
assert(not adapter.NeedUpdateRect)
