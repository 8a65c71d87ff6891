-- The toolkit's root among the canvases: five cameras in their order, each thing drawn once, and built anew when gone.
local u = require("units")
driver.resize(1280, 720)
local root, camera = GUIRoot.GetUIRootObj(), GUIRoot.GetCamera()
assert(root.name == "UI Root(2D)" and root:GetComponent("UIPanel") and GUIRoot.GetUIRoot().activeHeight == 1080)
assert(camera.depth == 3 and camera.nearPlane == -2 and camera.gameObject == GUIRoot.GetCameraObj())
assert(GUIRoot.GetUICamera().gameObject == camera.gameObject and driver.objects("UIRoot") == 1)

local function add(parent, class, color)
    local object = GameObject.New(class)
    object.transform:SetParent(parent.transform, false)
    object.layer = parent.layer
    local graphic = object:AddComponent(class)
    graphic.color = color
    return graphic
end
add(root, "UITexture", Color.Color(1, 1, 1, 0.5))
local canvases = { GUIRoot.GetQGUIRootObj2(), GUIRoot.GetQGUIRootObj(), GUIRoot.GetQGUIRootObj1(), GUIRoot.GetQGUIRootObj3() }
local function shows(red)
    driver.wait()
    assert(math.abs(driver.pixel(640, 360) - red) <= 1, driver.pixel(640, 360))
end
shows(128)
for i, canvas in ipairs(canvases) do
    add(canvas, "Image", Color.Color(i / 5, 0, 0, 1))
    shows(51 * i)
end

root:Destroy()
driver.wait()
assert(not GUIRoot.GetCamera().isnil and driver.objects("UIRoot") == 1)
u.logged()
