-- A sliced button with a text, out of a template: it keeps to its corner of any screen, and a tap on its text is one click.
driver.log()
local panel = GameUtil.SyncLoad("ui/panel.prefab.z3kext"):Instantiate()
GameObject.New("EventSystem"):AddComponent("EventSystem")
local object = panel:FindDirect("button")
local button, rect = object:GetComponent("Button"), object:GetComponent("RectTransform")
local clicks = 0
button.onClick:AddListener(function() clicks = clicks + 1 end)

local function expect(x, y, red, green, blue, what)
    local r, g, b = driver.pixel(x, y)
    assert(math.abs(r - red) + math.abs(g - green) + math.abs(b - blue) <= 6, what .. ": " .. r .. " " .. g .. " " .. b)
end
local function tap(x, y)
    driver.touch(1, "began", x, y)
    driver.wait()
    driver.touch(1, "ended", x, y)
    driver.wait()
end

-- At 1280 x 720 a unit is 2/3 of a pixel: the button covers 960 to 1260 and 20 to 120, its rim is 4 pixels wide.
driver.resize(1280, 720)
driver.wait()
expect(961, 70, 200, 160, 0, "the rim")
expect(967, 70, 0, 0, 200, "the centre begins behind a rim that isn't stretched")
expect(957, 70, 0, 0, 0, "beside it")
local ink = 0
for x = 1000, 1220 do
    ink = ink + (driver.pixel(x, 70) > 240 and 1 or 0)
end
assert(ink > 20 and ink < 150, "white strokes cross the middle: " .. ink)

driver.touch(1, "began", 1110, 70)
driver.wait(10)
assert(clicks == 0 and button.state == SelectionState.Pressed and EventSystem.current:IsPointerOverUi(1))
expect(967, 70, 0, 0, 156, "tinted under the finger")
driver.touch(1, "ended", 1110, 70)
driver.wait()
assert(clicks == 1)
tap(900, 70)
assert(clicks == 1, "a tap beside it")

local canvas, height = GUIRoot.GetQGUIRootObj():GetComponent("RectTransform")
function OnScreenSizeChange() height = canvas.rect.height end
driver.resize(720, 1280)
driver.wait()
assert(height > 3413, "whoever lays out anew meets the new size")
tap(700, 30)
assert(clicks == 2, "in the corner of an upright screen")
button.interactable = false
tap(700, 30)
assert(clicks == 2)

-- The rectangle and the transform stand for each other.
assert(rect.localPosition.x == 960 - 30 and rect.childCount == 1)
local badge = GameObject.New("badge")
badge.transform:SetParent(rect, false)
assert(badge.transform:IsChildOf(rect) and rect:IsChildOf(panel.transform))
local atlas = GameUtil.SyncLoad("ui/hud.atlas.z3kext")
local image = badge:AddComponent("Image")
image.sprite = atlas:GetSprite("icon")
image:SetNativeSize()
assert(image.rectTransform.sizeDelta.x == 8 and atlas:GetSprite("none") == nil)

for _, line in ipairs(driver.log()) do
    assert(line.kind == "Message", line.text)
end
