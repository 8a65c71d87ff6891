-- The frame rate shows on the picture once it has been measured for a second.
local function isShown()
    for x = 480, 520 do
        if driver.pixel(x, Screen.height - 24) == 255 then return true end
    end
    return false
end
local counter = GameObject.New("counter")
counter:AddComponent("FPS")
driver.step(0.25)
driver.wait(3)
assert(not isShown())
driver.wait(3)
assert(isShown())
counter:SetActive(false)
driver.wait()
assert(not isShown())
