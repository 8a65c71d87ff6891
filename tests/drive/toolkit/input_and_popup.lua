-- A text field and a popup list, worked as a person would.
local units, ui = require("units"), require("touchables")
local heard = units.heard
local panel = ui.panel("panel")
local function newLabel(parent)
    local _, label = ui.widget(parent, "label", 0, 0, 100, 40, "UILabel")
    label.fontSize, label.depth, label.color = 24, 1, Color.Color(1, 0, 0, 1)
    return label
end
local field, input = ui.control(panel, "field", 100, 100, "UIInput")
local label = newLabel(field)
input.label = label
local clipped, clip = ui.panel("clipped", panel)
clip.clipping, clip.clipRegion = 2, { x = 500, y = 500, z = 100, w = 100 }
local menu, popup = ui.control(clipped, "menu", 500, 500, "UIPopupList")
popup.items, popup.label, popup.value = { "low", "high", "low" }, newLabel(menu), "low"
local over, overPanel = ui.panel("over", panel)
overPanel.depth = 50
ui.control(over, "cover", 500, 390)
ui.route(panel, "onTextChange", "onSubmit", "onSelect")
local function write(text) driver.text(text) driver.wait() end

write("lost")
ui.tap(100, 100)
write("a中[u]")
assert(label.text == "a中[u]" and label.transform.childCount == 1)
for _, key in ipairs({ "Home", "Right", "Delete", "Delete" }) do ui.type(key) end
ui.tap(51, 100)
write("x")
heard("onTextChange:field:a中[u] onTextChange:field:a[u] onTextChange:field:au] onTextChange:field:xau]")

-- A long text shows its end while the caret is there, and its beginning afterwards.
input.value = "0123456789abcdefghij"
input.value = input.value
assert(#label.text < 12 and label.text:sub(-1) == "j", label.text)
ui.type("Return")
heard("onTextChange:field:0123456789abcdefghij onSubmit:field:<field>")
assert(not input.isSelected and label.text:sub(1, 1) == "0" and label.transform.childCount == 0)
ui.tap(100, 100)
field:SetActive(false)
field:SetActive(true)
write("lost")
heard("")

-- The list opens outside the clip and above all panels; equal items differ by their index.
local function placeOf(index)
    local at = assert(Scene.Find("Drop-down List")).transform:Find(tostring(index)).position
    return { x = 960 + 540 * at.x, y = 540 + 540 * at.y }
end
local function pick(index)
    ui.tap(500, 500)
    local at = placeOf(index)
    ui.tap(at.x, at.y)
    assert(not popup.isOpen)
    return at.y
end
assert(pick(1) < 450 and popup.label.text == "high")
pick(1)
pick(2)
pick(0)
heard("onSelect:menu:high:1 onSelect:menu:low:2 onSelect:menu:low:0")
ui.tap(500, 500)
assert(popup.isOpen and driver.pixel(545, 440) < 100)
ui.tap(900, 900)
assert(not popup.isOpen)
units.raises("selectIndex", function() popup.selectIndex = 3 end)

-- At the bottom of the screen it opens upwards.
clip.clipping, menu.transform.localPosition = 0, units.v(500, 60, 0)
popup:Show()
assert(placeOf(2).y > 110)
heard("")
units.logged()
