-- Widgets on the main canvas for driver scripts, and fingers to work them. A unit of the canvas is a pixel.
local panels = {}
driver.resize(1920, 1080)

-- A rectangle with its middle at x, y from its parent's lower left; further arguments name its components, of which the
-- last is returned too.
function panels.box(parent, name, x, y, width, height, ...)
    local object = GameObject.New(name)
    object.transform:SetParent(parent.transform, false)
    local last = object:AddComponent("RectTransform")
    last.anchorMin, last.anchorMax = { x = 0, y = 0 }, { x = 0, y = 0 }
    last.sizeDelta, last.anchoredPosition = { x = width, y = height }, { x = x, y = y }
    for _, class in ipairs({ ... }) do last = assert(object:AddComponent(class), class) end
    return object, last
end

-- One that fills the screen.
function panels.panel(name, parent, ...)
    return panels.box(parent or GUIRoot.GetQGUIRootObj(), name, 960, 540, 1920, 1080, ...)
end

-- One of 100 x 100 that takes pointers.
function panels.control(parent, name, x, y, ...) return panels.box(parent, name, x, y, 100, 100, "Image", ...) end

-- A vertical scroll view of 200 x 200 with a content of 200 x 600, at its top. Returns object, view and content.
function panels.scrollView(parent, name, x, y)
    local object, view = panels.box(parent, name, x, y, 200, 200, "Image", "RectMask", "ScrollView")
    local content, rectangle = panels.box(object, "content", 100, -100, 200, 600)
    view.content, view.horizontal, view.inertia = rectangle, false, false
    return object, view, content
end

-- The main joystick, 200 wide with its middle at 200, 200.
function panels.joystick()
    local parent = GUIRoot.GetQGUIRootObj()
    for name in ("ui_set_main_v2/Nested_Main_Joystick/Landscape/ui_main_joystick"):gmatch("[^/]+") do
        parent = panels.panel(name, parent)
    end
    return panels.box(parent, "Joystick", 200, 200, 200, 200, "Image", "VirtualJoystick")
end

-- Each takes a frame. The finger is 1 unless given.
for name, phase in pairs({ press = "began", move = "moved", release = "ended" }) do
    panels[name] = function(x, y, finger)
        driver.touch(finger or 1, phase, x, y)
        driver.wait()
    end
end
function panels.tap(x, y, finger)
    panels.press(x, y, finger)
    panels.release(x, y, finger)
end
function panels.type(key)
    driver.key(key, true)
    driver.wait()
    driver.key(key, false)
    driver.wait()
end

return panels
