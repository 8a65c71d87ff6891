-- Buttons, their colours and messages, and both kinds of toggles, worked by a finger.
local units, ui = require("units"), require("touchables")
local heard, note = units.heard, units.note
local panel = ui.panel("panel")
local function red(widget) return math.floor(widget.color.r * 10 + 0.5) end

local object, button = ui.control(panel, "ok", 100, 100, "UIButton")
local face = object:GetComponent("UITexture")
button.pressed, button.onClick = Color.Color(0.2, 0, 0, 1), { function() note("click")(UIButton.current == button) end }
face.color = Color.Color(0.8, 0, 0, 1)
ui.press(100, 100)
driver.wait(2)
assert(red(face) == 2 and driver.pixel(100, 100) == 51)
ui.move(300, 300)
driver.wait(2)
assert(red(face) == 8, "dragged off")
ui.release(300, 300)
ui.tap(100, 100)
heard("click:true")
object:SetActive(false)
assert(red(face) == 8, "switched off while it was tinted")
object:SetActive(true)
button.isEnabled = false
ui.tap(100, 100)
assert(red(face) == 5)
button.isEnabled = true
driver.wait(3)
assert(red(face) == 8)
heard("")

-- A message that is itself a click comes back once.
object:AddComponent("UIButtonMessage").functionName = "OnClick"
ui.tap(100, 100)
heard("click:true click:true")

-- Several targets, of which two are destroyed; nothing to colour.
local _, link = ui.control(panel, "link", 300, 100, "UIButtonColorExt")
local targets, last = {}
for i = 1, 3 do targets[i], last = ui.widget(panel, "part", 0, 900, 10, 10) end
link.tweenTargets, link.duration = targets, 0
targets[1]:DestroyImmediate()
targets[2]:DestroyImmediate()
ui.press(300, 100)
assert(red(last) == 5 and #link.tweenTargets == 1)
link.enabled = false
assert(red(last) == 10)
ui.release(300, 100)
units.logged()
local bare = GameObject.New("bare"):AddComponent("UIButtonColorExt")
driver.wait()
assert(not bare.enabled and driver.log()[1].text == "bare has nothing for UIButtonColor to color")

for _, class in ipairs({ "UIToggle", "UIToggleEx" }) do
    local box, toggles, marks = ui.panel("box"), {}, {}
    for i = 1, 4 do
        local owner, toggle = ui.control(box, "t" .. i, 200 * i, 500, class)
        toggles[i], marks[i] = toggle, select(2, ui.widget(owner, "mark", 0, 0, 10, 10))
        toggle.group, toggle.activeSprite, toggle.value = i < 4 and 1 or 0, marks[i], i == 1
    end
    local _, offMark = ui.widget(box, "off", 0, 0, 10, 10)
    if class == "UIToggleEx" then toggles[2].inactiveSprite = offMark end
    local _, messages = ui.route(box, "onToggle")
    heard("onToggle:t1:true onToggle:t2:false onToggle:t3:false onToggle:t4:false")
    assert(marks[1].alpha == 1 and marks[2].alpha == 0)

    ui.tap(400, 500)
    heard("onToggle:t1:false onToggle:t2:true")
    assert(marks[2].alpha > 0 and marks[2].alpha < 1 and _G[class].GetActiveToggle(1) == toggles[2])
    ui.tap(400, 500)
    assert(marks[1].alpha == 0 and marks[2].alpha == 1 and offMark.alpha == (class == "UIToggleEx" and 0 or 1))
    heard("")
    toggles[2].optionCanBeNone = true
    ui.tap(400, 500)
    ui.tap(800, 500)
    ui.tap(800, 500)
    heard("onToggle:t2:false onToggle:t4:true onToggle:t4:false")

    -- What a callback changes is not announced.
    messages.onToggle = function(_, name) note(name)() toggles[3].value = true end
    ui.tap(800, 500)
    heard("t4")
    assert(toggles[3].value and #_G[class].list == 4 and _G[class].current == nil)
    box:DestroyImmediate()
end
units.logged()
