-- The four canvases: built once, drawn in their order, and built anew when the main one is gone.
assert(GUIRoot.GetQGUICameraComponent() == nil and not Scene.Find("QGUIRoot"), "this getter builds nothing")
local canvases = { GUIRoot.GetQGUIRootObj2(), GUIRoot.GetQGUIRootObj(), GUIRoot.GetQGUIRootObj1(), GUIRoot.GetQGUIRootObj3() }
assert(driver.objects("Canvas") == 4 and driver.objects("EventSystem") == 1)
assert(GUIRoot.GetQGUICameraComponent() == GUIRoot.GetQGUICamera() and GUIRoot.Get3DParentObj().layer == 19)
local root, names = Scene.Find("QGUIRoot"), {}
for i = 1, root.childCount do names[i] = root:GetChild(i - 1).name end
assert(table.concat(names, " ") == "gui3d_parent Canvas Camera Camera1 Canvas1 Camera2 Canvas2 Camera3 Canvas3")

-- From the bottom up each is narrower than the one before, so that every one shows as a stripe.
driver.resize(960, 540)
local function cover(canvas, width, red)
    local object = GameObject.New("cover")
    object.transform:SetParent(canvas.transform, false)
    local image = object:AddComponent("Image")
    image.rectTransform.sizeDelta = { x = width, y = 100 }
    image.color = Color.Color(red / 255, 0, 0, 1)
    return image
end
for i = 4, 1, -1 do cover(canvases[i], 2000 - 400 * i, 50 * i) end
driver.wait()
for i = 1, 4 do
    local red = driver.pixel(30 + 100 * i, 270)
    assert(red == 50 * i, ("stripe %d has the red %d"):format(i, red))
end

local oldCamera = GUIRoot.GetQGUICamera()
canvases[2]:DestroyImmediate()
assert(GUIRoot.GetQGUICameraComponent() == nil)
local button = cover(GUIRoot.GetQGUIRootObj3(), 400, 255).gameObject:AddComponent("Button")
assert(GUIRoot.GetQGUICameraComponent() ~= oldCamera and GUIRoot.GetQGUICameraComponent() == GUIRoot.GetQGUICamera())
canvases[4]:DestroyImmediate()
local clicks = 0
button.onClick:AddListener(function() clicks = clicks + 1 end)
driver.touch(1, "began", 480, 270)
driver.touch(1, "ended", 480, 270)
driver.wait(3)
assert(clicks == 1, "only the newest event system works")
