-- The sample world as a newcomer sees it, 320 x 180 pixels: sky, a bridge, grass, and somebody in a red coat.
--! runner run_sample.cmake
assert(driver.started())
driver.wait(function() return Scene.Find("walker") and Scene.Find("valley") end)
local function looks(x, y, test)
    local r, g, b = driver.pixel(x, y)
    assert(test(r, g, b), ("%d, %d is %d %d %d"):format(x, y, r, g, b))
end
looks(140, 178, function(r, g, b) return b > 200 and b > g and g > r end)
looks(115, 122, function(r, g, b) return r > 120 and r > g and g > b and b > 90 end)
looks(115, 8, function(r, g, b) return g > 1.15 * r and g > 2 * b end)
looks(160, 73, function(r, g, b) return r > 120 and r > 2.5 * g and r > 2 * b end)

-- A mistake in one module is logged, and stops none of the others.
local isTicked = false
driver.log()
require("shown.scenery").Tick = function() error("a mistake") end
require("shown.realm").Tick = function() isTicked = true end
driver.wait()
local mistake
for _, line in ipairs(driver.log()) do mistake = mistake or line.kind == "Error" and line.text:find("a mistake") end
assert(isTicked and mistake)
table.insert(package.loaders, 1, function(name) return name == "shown.balloon" and function() end or nil end)
driver.key("F5", true)
driver.wait(2)
assert(Scene.Find("chat"), "though a module returns nothing")
