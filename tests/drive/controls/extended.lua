-- The game's own toggles, button, dropdown and layout group, out of a template.
local panel = require("settings_panel")
local get, touch, tap, press, expect = panel.get, panel.touch, panel.tap, panel.press, panel.expect

local group = get("radios", "ToggleGroupExt")
local first, second, loose = get("first", "ToggleExt"), get("second", "ToggleExt"), get("loose", "ToggleExt")
panel.listen("first", first.onValueChanged)
panel.listen("second", second.onValueChanged)
panel.listen("loose", loose.onValueChanged)
assert(panel.isGreen(320, 680) and not panel.isGreen(380, 680))
tap(320, 680)
expect("first=true")   -- it may not go off
touch("began", 380, 680)
expect("first=false second=true")
touch("ended", 380, 680)
expect("")
local ok, message = pcall(group.NotifyToggleOn, group, loose)
assert(not ok and message:find("is not part of ToggleGroup"), message)
loose.group = group
expect("second=false")
assert(#group:ActiveToggles() == 1 and group:ActiveToggles()[1] == loose)
group:SetAllTogglesOff()
expect("loose=false")
assert(not group:AnyTogglesOn() and not group.allowSwitchOff)
driver.wait(10)
first.graphic = second.graphic.gameObject:InstantiateWithParent(first.transform):GetComponent("Image")
first.graphic.gameObject.name = "new mark"
driver.wait()
expect("")
group.allowSwitchOff = true
local animation = first.gameObject:AddComponent("Animation")
local clip = GameUtil.SyncLoad("ui/blink.z3kext")
animation.clips, animation.clip = { clip }, clip
animation:Play()
driver.wait(20)
expect("first=true")
driver.wait(20)
expect("first=false")
driver.wait(30)
expect("first=true")
first.gameObject:SetActive(false)
assert(not group:AnyTogglesOn() and first.group == group)

local button = get("skill", "ButtonEx")
for _, name in ipairs({ "Click", "LongClick", "Down", "Up", "Enter", "Exit" }) do
    panel.listen(name, button["on" .. name])
end
local function hold(seconds)
    touch("began", 360, 590)
    driver.wait(seconds * 60)
    assert(button.isDown and button.isEnter)
    touch("ended", 360, 590)
end
hold(1.4)
expect("Enter Down Up Click Exit")
hold(4)
expect("Enter Down LongClick Up Click Exit")
button.onLongContinue = true
hold(4)
expect("Enter Down LongClick LongClick Up Click Exit")
button.onClick = button.onUp
press("Return")
expect("Up")
button.interactable = false
hold(2)
expect("Enter Exit")
button.text = "Held"
assert(button.text == "Held" and not pcall(function() button.onClick = first.onValueChanged end))

local dropdown = get("server", "DropdownExt")
panel.listen("shown", dropdown.onShowDropList)
for count, height in pairs({ [8] = 400, [20] = 600 }) do
    local options = {}
    for i = 1, count do
        options[i] = "Server " .. i
    end
    dropdown.options = options
    tap(800, 680)
    driver.wait()
    assert(get("server/Dropdown List", "RectTransform").sizeDelta.y == height)
    assert(panel.isGreen(885, 685) and not dropdown.closeMark.gameObject.activeSelf)
    tap(1200, 100)
    assert(not panel.isGreen(885, 685) and dropdown.closeMark.gameObject.activeSelf)
    expect("shown=true")
end
press("Return")
assert(dropdown.caption.text == "Option")
dropdown:Hide()
expect("shown=true")

panel.listen("behind", get("behind", "Button").onClick)
assert(driver.pixel(560, 380) < 140, "the cover draws nothing")
tap(560, 380)
expect("")
get("cover", "Empty4Raycast"):EnableRayCast(false)
tap(560, 380)
expect("behind")
get("cover", "SubPanel"):Clear()
assert(panel.object.transform:Find("cover").childCount == 0)

local last = get("bar/b", "RectTransform")
assert(last.offsetMin.x == 60 and last.offsetMax.y == 0, "a row, with the horizontal padding")
driver.resize(720, 1280)
driver.wait()
assert(last.offsetMin.x == 0 and last.offsetMax.y == -57, "a column, with the vertical spacing")
panel.finish()
