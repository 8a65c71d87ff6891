-- Fingers for the sample's panels, which find controls by name, and for its keys.
local hud = {}

-- Each name of the path lies anywhere below the one before.
function hud.find(path, class)
    local object = GUIRoot.GetQGUIRootObj()
    for name in path:gmatch("[^/]+") do object = assert(object:FindChild(name), path) end
    return class and object:GetComponent(class) or object
end

local function toPixel(x, y) return (Screen.width + x * Screen.height) / 2, (1 + y) * Screen.height / 2 end

-- The pixel at parts of a rectangle's width and height; its middle unless given.
function hud.pixel(path, across, up)
    local corners = hud.find(path, "RectTransform").worldCorners
    local from, size = corners[1], corners[3] - corners[1]
    return toPixel(from.x + size.x * (across or 0.5), from.y + size.y * (up or 0.5))
end

function hud.touch(phase, ...)
    driver.touch(1, phase, hud.pixel(...))
    driver.wait()
end

-- Waits for what slides or fades.
function hud.tap(...)
    hud.touch("began", ...)
    hud.touch("ended", ...)
    driver.wait(20)
end

-- Takes two frames.
function hud.tapAt(x, y)
    for _, phase in ipairs({ "began", "ended" }) do
        driver.touch(1, phase, x, y)
        driver.wait()
    end
end

-- An object of the toolkit's panels.
function hud.tapWidget(object) hud.tapAt(toPixel(object.position.x, object.position.y)) end

-- Holds a key for a frame, then waits so many frames, 1 unless given.
function hud.press(key, frames)
    driver.key(key, true)
    driver.wait()
    driver.key(key, false)
    driver.wait(frames)
end

return hud
