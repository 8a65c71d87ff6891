-- Plays the sample for update.lua, and prints its version and how its balloon looks from close by.
driver.wait(function() return Scene.Find("balloon") end, 60)
local balloon = Scene.Find("balloon")
local from = balloon.position.x
driver.wait(5)
local eye = GameObject.New("eye")
eye.position = balloon.position - _Vector3Ctor_(0, 0, 1.2)
eye:AddComponent("Camera").depth = 1000
driver.wait()
local red, green = driver.pixel(32, 32)
io.write(("%s %s %s"):format(table.concat(GameUtil.GetLocalResourceVersion(), "."),
    red > 2 * green and "pink" or "grey", balloon.position.x == from and "still" or "swaying"))
