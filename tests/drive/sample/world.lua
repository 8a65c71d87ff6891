-- The sample world as a newcomer sees it, 320 x 180 pixels: sky, grass, and somebody in a red coat who walks.
--! runner run_sample.cmake
assert(driver.started())
driver.wait(function() return Scene.Find("walker") and Scene.Find("scenery") end)
local function near(x, y, ...)
    local found = { driver.pixel(x, y) }
    for i, wanted in ipairs({ ... }) do
        assert(math.abs(found[i] - wanted) < 16, ("%d, %d is %s"):format(x, y, table.concat(found, " ")))
    end
end
local function isCoat(x, y)
    local r, g, b = driver.pixel(x, y)
    return r > 120 and r > 2.5 * g and r > 2 * b
end
near(10, 175, 158, 199, 230)
near(10, 10, 134, 176, 97)
near(216, 95, 52, 119, 177)   -- the blue ball

local walker = Scene.Find("walker")
local from = walker.position
assert(isCoat(126, 85) and not isCoat(150, 85))
driver.wait(30)
assert(isCoat(150, 85) and not isCoat(126, 85))
local distance = math.sqrt((walker.position.x - from.x) ^ 2 + (walker.position.z - from.z) ^ 2)
assert(math.abs(distance - 0.65) < 0.05, distance)
