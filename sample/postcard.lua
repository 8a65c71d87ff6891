-- A driver script that sets up the README's picture: a sun shower over the village, seen across the pond.
local V = _Vector3Ctor_
driver.wait(function() return Scene.Find("walker") end)
driver.step(0.1)
for _, name in ipairs({ "chat", "hp_bars" }) do Scene.Find(name):SetActive(false) end

local host, follow = Scene.Find("walker"), GameUtil.GetMainCamera().camMain
host.position, host.eulerAngles = V(9, 0, -20), V(0, 140, 0)
follow.maxFollowDistance, follow.defaultFollowDistance = 29, 29
follow.targetYaw, follow.targetPitch, follow.targetOffset = 289, 18, V(4, 1.6, 8.6)
follow:ForcePosition()

Scene.Find("weather"):GetComponent("Weather").changeToRate = 0.1
require("shown.weather").SetRain(true)
driver.wait(45)
