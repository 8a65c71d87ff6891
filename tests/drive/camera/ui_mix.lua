-- A model lies over one layer of the canvas and under the other.
--   red: layer "UI", everywhere;  green: the model, in the middle;  blue: layer "UI2", a small square in the middle
local u = require("units")
local v = u.v
driver.resize(400, 400)
local function camera(layer, x)
    local lens = GameObject.New("camera"):AddComponent("Camera")
    lens.gameObject.position = v(x, 0, -10)
    lens.orthographic, lens.orthographicSize, lens.clear, lens.layerMask = true, 1, 2, 2 ^ layer
    return lens
end
local first, second, third = camera(5, 0), camera(20, 0), camera(19, 50)
second.enabled, third.enabled = false, false

local function object(layer, parent, size)
    local made = GameObject.New("part")
    made.layer = layer
    local rect = made:AddComponent("RectTransform")
    if parent then
        made.transform:SetParent(parent.transform, false)
        rect.sizeDelta = { x = size, y = size }
    end
    return made
end
local root = object(5)
local canvas = root:AddComponent("Canvas")
canvas.camera = first
object(5, root, 4000):AddComponent("Image").color = Color.Color(1, 0, 0, 1)
local upper = object(20, root, 50)
upper:AddComponent("Canvas")
object(20, upper, 50):AddComponent("Image").color = Color.Color(0, 0, 1, 1)

local model = GameObject.CreatePrimitive(3)
model.layer, model.position = 19, v(50, 0, 0)
require("paint")(model, "Unlit", 0, 1, 0)

local function shows(expected)
    driver.wait(2)
    local found = {}
    for _, x in ipairs({ 200, 270, 350 }) do
        local r, g, b = driver.pixel(x, 200)
        found[#found + 1] = r > 200 and "red" or g > 200 and "green" or b > 200 and "blue" or "none"
    end
    assert(table.concat(found, " ") == expected, table.concat(found, " "))
end

local mix = first.gameObject:AddComponent("GUI3DMixCameraMgr")
mix.camera1, mix.camera2, mix.canvas = first, second, canvas
mix:Open3DRender(third)
shows("blue green red")
assert(first.enabled and not second.enabled and not third.enabled and canvas.camera == first)
third.gameObject:SetActive(false)
shows("red red red")
third.gameObject:SetActive(true)
mix:Close3DRender()
shows("blue red red")
mix:Open3DRender(first)   -- a mistake, but no endless drawing
driver.wait()
assert(first.enabled)
u.logged()
