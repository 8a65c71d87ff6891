-- Fingers for the sample's panels, which find controls by name.
local hud = {}

-- Each name of the path lies anywhere below the one before.
function hud.find(path, class)
    local object = GUIRoot.GetQGUIRootObj()
    for name in path:gmatch("[^/]+") do object = assert(object:FindChild(name), path) end
    return class and object:GetComponent(class) or object
end

-- The pixel at parts of a rectangle's width and height; its middle unless given.
function hud.pixel(path, across, up)
    local corners = hud.find(path, "RectTransform").worldCorners
    local from, size = corners[1], corners[3] - corners[1]
    local x, y = from.x + size.x * (across or 0.5), from.y + size.y * (up or 0.5)
    return (Screen.width + x * Screen.height) / 2, (1 + y) * Screen.height / 2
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

return hud
