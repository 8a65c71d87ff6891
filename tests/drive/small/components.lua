-- The small components that switch, place and make objects.
--! case player:
--! case review: --set ForceEvaluation=true
local u, panels, touchables = require("units"), require("panels"), require("touchables")
local root, bag = panels.panel("sheet"), touchables.panel("bag")
local a, b = GameObject.New("a"), GameObject.New("b")
local authored = require("trials").authored

local _, shop = authored("UIEvaluation", {})
driver.wait()
local isReview = UIEvaluation.get_EvaluationMode()
assert(isReview == (os.getenv("CLIENT"):find("ForceEvaluation") ~= nil))
assert(shop.activeSelf ~= isReview and shop.layer == (isReview and 31 or 0))

local follower = authored("QGUIToggleObjects", { activate = { a }, deactivate = { b } },
                          (panels.control(root, "box", 100, 100, "Toggle")))
assert(not a.activeSelf and b.activeSelf)
panels.tap(100, 100)
assert(a.activeSelf and not b.activeSelf)
follower.enabled = false
panels.tap(100, 100)
assert(a.activeSelf)

authored("ScreenOrientationSelector", { landscapeElements = { a }, portraitElements = { b } })
for _, size in ipairs({ { 500, 500 }, { 1920, 1080 } }) do
    driver.resize(unpack(size))
    driver.wait(2)
    assert(a.activeSelf == (size[1] > size[2]) and b.activeSelf ~= a.activeSelf)
end

-- Frames last 1/8 s.
local function timed(class, seconds) return select(2, authored(class, { _LifeTime = seconds })) end
local doomed, lasting, early = timed("UISelfDestory", 1), timed("UISelfDestory", 0), timed("UISelfDestory", 9)
local toast = timed("UISelfDeactive", 1)
early:SetActive(false)
driver.wait(7)
assert(early.isnil and not doomed.isnil and toast.activeSelf)
driver.wait(3)
assert(doomed.isnil and not lasting.isnil and not toast.activeSelf)
toast:SetActive(true)
driver.wait(7)
assert(toast.activeSelf)

local function spriteOf(size)
    return Sprite.Create(Texture2D.Texture2D(size, size, TextureFormat.RGBA32, false, false), _RectCtor_(0, 0, size, size))
end
local tab, states = panels.control(root, "tab", 300, 100, "SelectImage")
local image = tab:GetComponent("Image")
states.Select = spriteOf(8)
tab:SetActive(false)
states:SetImage(true)
assert(image.sprite == nil)
tab:SetActive(true)
assert(image.sprite == states.Select and image.rectTransform.sizeDelta.x == 8)
states:SetImage(false)
assert(image.color.a == 0)

local sorter = tab:AddComponent("SorterTag")
assert(sorter:GetSorter() == 1)
sorter:SetSorter(-1)
sorter:SetSpace3D(-5)
assert(sorter:GetSorter() == 0 and tab.transform.localPosition.z == -5)

local _, bar = touchables.widget(bag, "bar", 419.5, 50, 10, 10)
bar.gameObject:AddComponent("JQRightAlign")
local mark = authored("JQMark", { index = 1, maxIndex = 2, offset = 120 }, (touchables.widget(bag, "mark", 0, 7, 9, 9)))
driver.wait()
mark.maxIndex = 0
driver.wait()
assert(bar.width == 1500)
u.near(mark.transform.localPosition, 1020, 7, 0, 0.1)

-- As the foreground of a half-full bar it reaches half the way, on every screen.
local gauge = touchables.widget(bag, "gauge", 0, 80, 10, 10, "UIWidget"):AddComponent("UIProgressBar")
local _, front = touchables.widget(gauge.gameObject, "front", 419.5, 0, 400, 10)
front.pivot = 3
gauge.foregroundWidget, gauge.value = front, 0.5
front.gameObject:AddComponent("JQRightAlign")
for _, case in ipairs({ { 2320, 850 }, { 1920, 750 } }) do
    driver.resize(case[1], 1080)
    driver.wait(3)
    assert(front.width == case[2], front.width)
end

local target, element = panels.box(root, "target", 700, 400, 100, 60, "LayoutElement")
element.preferredWidth, element.preferredHeight = 140, 20
local frame, guide = panels.box(root, "frame", 0, 0, 10, 10, "GuideToPos")
frame = frame:GetComponent("RectTransform")
local function framed(x, width) u.near(u.v(frame.anchoredPosition.x, frame.sizeDelta.x, 0), x, width, 0, 0.1) end
guide:SetTarget(target, false)
guide:DelTarget()
driver.wait(3)
guide:SetTarget(target.transform, false)
framed(0, 10)
driver.wait(3)
target:GetComponent("RectTransform").anchoredPosition = { x = 800, y = 400 }
guide:SetTarget(nil, true)
driver.wait()
framed(700, 140)
guide:SetTarget(target, true)
driver.wait()
framed(800, 140)
assert(frame.sizeDelta.y == 60)

local nested, host = authored("NestedPrefab", { prefab = GameObject.New("Big Icon") })
nested:Generate()
assert(host.transform.childCount == 1 and host:FindChild("big icon") and host:Instantiate().transform.childCount == 1)
nested:Clear()
assert(host.transform.childCount == 0)

touchables.control(touchables.widget(bag, "row", 0, 0, 9, 9), "close", 0, 0)
touchables.route(bag, "onClick")
for panel, heard in pairs({ bag = "onClick:close", shop = "" }) do
    local back = authored("ECReturnComponent", { nType = 1, TargetPanelName = panel, TargetObjName = "close" })
    driver.wait()
    back:InvokeClick()
    u.heard(heard)
end

GameObject.New("view"):AddComponent("GameView")
local text = Scene.Find("MyUI"):FindChild("Text"):GetComponent("Text")
assert(text.text == "Name:")
driver.wait()
panels.tap(960, 540)
assert(text.text == "Name: ")
u.logged()

GameUtil.SyncLoad("mirrors.prefab.z3kext"):Instantiate()
local complaint = driver.log()[1]
assert(complaint.text:find("NestedPrefab: mirrors contains itself"), complaint.text)
