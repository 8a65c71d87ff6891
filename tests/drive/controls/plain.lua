-- A toggle, a slider, an input field and a dropdown out of a template, worked by finger and keys.
local panel = require("settings_panel")
local get, touch, tap, press, expect = panel.get, panel.touch, panel.tap, panel.press, panel.expect
local toggle, slider = get("toggle", "Toggle"), get("slider", "Slider")
local field, dropdown = get("name", "InputField"), get("quality", "Dropdown")
panel.listen("toggle", toggle.onValueChanged)
panel.listen("text", field.onValueChanged)
panel.listen("end", field.onEndEdit)
panel.listen("option", dropdown.onValueChanged)
panel.listen("behind", get("behind", "Button").onClick)

assert(not panel.isGreen(40, 680))
tap(40, 680)
driver.wait(10)
assert(panel.isGreen(40, 680), "the check mark has faded in")
toggle.isOn = true
press("Return")
expect("toggle=true toggle=false")

assert(slider.value == 20 and panel.isGreen(40, 610) and not panel.isGreen(130, 610))
touch("began", 66, 610)
assert(math.abs(slider.value - 20) < 0.01, "a press on the handle doesn't move it")
touch("moved", 166, 400)
touch("ended", 166, 400)
assert(math.abs(slider.value - 70) < 0.01 and panel.isGreen(130, 610))

driver.text("lost")
driver.wait()
tap(200, 540)
assert(field.isFocused)
driver.text("英雄")
press("Backspace")
assert(field.label.text == "Hero英")
press("Return")
assert(not field.isFocused)
expect("text=Hero英雄 text=Hero英 end=Hero英")
tap(200, 540)
tap(1000, 100)
expect("end=Hero英")

-- The list hangs from 440 to 320, over the button that is drawn after the dropdown.
local objects = driver.objects("GameObject")
assert(dropdown.caption.text == "Middle")
tap(100, 460)
local red, _, blue = driver.pixel(210, 380)
assert(red < 10 and blue > 100, "the list lies on top")
tap(100, 328)
assert(dropdown.caption.text == "High 高")
tap(100, 460)
tap(400, 380)
expect("option=2")
tap(100, 380)
expect("behind")
tap(100, 460)
press("Up")
press("Return")
press("Return")
press("Escape")
expect("option=1")

-- Arrow keys stay in the open list, which follows them.
dropdown.options = { "1", "2", "3", "4", "5", "6" }
dropdown:Show()
for _, key in ipairs({ "Up", "Up", "Right", "Left", "Down", "Down", "Down", "Down", "Down", "Down" }) do
    press(key)
    assert(EventSystem.current.selectedObject.name:find("^Item"), key)
end
assert(get("quality/Dropdown List", "ScrollView").normalizedPosition.y < 0.01)
press("Return")
expect("option=5")

-- A list that a script has destroyed leaves no blocker behind.
dropdown:Show()
get("quality/Dropdown List", "RectTransform").gameObject:DestroyImmediate()
dropdown:Show()
dropdown:Hide()
tap(100, 380)
expect("behind")
dropdown.options = { "Only" }
expect("option=0")

-- At the lower edge it opens upwards; with its dropdown the blocker goes.
dropdown.rectTransform.anchoredPosition = { x = 900, y = 10 }
tap(1000, 30)
assert(select(3, driver.pixel(1090, 100)) > 100)
dropdown.gameObject:SetActive(false)
driver.wait()
assert(driver.objects("GameObject") == objects)
panel.finish()
