-- A model in a canvas panel: its slot and camera, a drag, taps on its parts, and its end.
local u, panels, paint = require("units"), require("panels"), require("paint")
local root = panels.panel("sheet", nil, "Image")   -- white
local function isRed(x, y) return select(2, driver.pixel(x, y)) == 0 end

local object, view = panels.box(root, "view", 480, 540, 480, 540, "Empty4Raycast", "QGUIModel")
local model = GameObject.New("model")
local chest = GameObject.CreatePrimitive(Primitive.Cube)
chest.name, chest.position, chest.localScale = "ui_chest", u.v(0, 1, 0), u.v(0.4, 0.4, 0.4)
chest.transform:SetParent(model.transform, false)
paint(chest, "Unlit", 1, 0, 0)
local cloak = GameObject.New("cloak")   -- lies before the chest
cloak.position = u.v(0, 1, 0.8)
cloak.transform:SetParent(model.transform, false)
cloak:AddComponent("SphereCollider").radius = 0.3

view.model = model.transform
assert(chest.layer == 0)
driver.wait()
local camera = view.modelCamera
assert(chest.layer == 19 and camera.depth == 7)
u.at(model, 200, 0, 0)
u.at(camera.gameObject, 200, 1, 2.5)
u.near(camera.gameObject.forward, 0, 0, -1)
local box = camera.viewport
u.near(u.v(box.x, box.y, box.width), 0.125, 0.25, 0.25)
assert(isRed(480, 540) and not isRed(480, 780) and not isRed(960, 540))

GlobleClickUIModel = u.note("part")
for _, case in ipairs({ { 540, "part:ui_chest" }, { 790, "" } }) do
    panels.tap(480, case[1])
    view:ClickUIModel()
    u.heard(case[2])
end

local function drag()
    panels.press(400, 400)
    panels.move(490, 400)
    panels.release(490, 400)
end
drag()
u.at(camera.gameObject, 202.5, 1, 0)
view.enableRotate = false
drag()
assert(view.camYaw == 0)

local setting = model:AddComponent("PartnerModelSetting")
setting.camPitch, setting.camDistance, setting.modelCameraDepth, setting.positionZ = 30, 4, 9, 3
view:ImportSetting()
driver.wait()
u.at(camera.gameObject, 200, 3, 12 ^ 0.5)
view.camYaw = 0 / 0
driver.wait()
u.at(camera.gameObject, 200, 3, 12 ^ 0.5)
assert(camera.depth == 9 and view.positionZ == 3)

GameUtil.SetAllQGUIModelCamStatus(nil)
driver.wait()
assert(not GameUtil.GetAllQGUIModelCamStatus() and not isRed(480, 540))
GameUtil.SetAllQGUIModelCamStatus(0)
for _, active in ipairs({ false, true }) do
    object:SetActive(active)
    driver.wait()
    assert(isRed(480, 540) == active)
end
u.raises("_3pos", function() view.modelLeft = model.transform end)
object:Destroy()
driver.wait(2)
assert(model.isnil and not Scene.Find("qguimodel"))

-- A dialogue: the next slot, a camera that stays at the origin, and bloom.
root:SetActive(false)
local _, dialogue = panels.box(root, "dialogue", 960, 540, 1920, 1080, "QGUIModel")
dialogue._3pos = true
root:SetActive(true)
local speaker = GameObject.New("speaker")
dialogue.modelRight = speaker.transform
assert(speaker.layer == 19 and speaker.transform.parent.name == "root_right")
driver.wait()
u.at(speaker, 0.9, -1.35, 6)
speaker:GetComponent("TakingModelSetting").LeftPosition = u.v(-2, 0, 5)
dialogue.modelLeft = speaker.transform
u.at(speaker, -2, 0, 5)
u.at(dialogue.camModelRoot.gameObject, 400, 0, 0)
u.at(dialogue.modelCamera.gameObject, 0, 0, 0)
assert(dialogue.modelCamera.gameObject:GetComponent("CameraBloom").enabled)

-- The next dialogue, while the last one is still there.
dialogue.gameObject:Destroy()
root:SetActive(false)
_, dialogue = panels.box(root, "dialogue", 960, 540, 1920, 1080, "QGUIModel")
dialogue._3pos = true
root:SetActive(true)
speaker = GameObject.New("speaker")
dialogue.modelRight = speaker.transform
u.at(speaker, 0.9, -1.35, 6)
driver.wait(2)

local objects = driver.objects("GameObject")
for _ = 1, 1000 do
    local each, element = panels.box(root, "view", 0, 0, 100, 100, "QGUIModel")
    element.model = GameObject.New("model").transform
    each:Destroy()
end
driver.wait(2)
assert(driver.objects("GameObject") == objects)
u.logged()
