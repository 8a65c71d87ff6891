-- Dragging, activators, and the components that hold a value for scripts.
local units, panels = require("units"), require("panels")
local heard, note, press, move, release = units.heard, units.note, panels.press, panels.move, panels.release
local panel = panels.panel("panel")
local function names(word)
    return function(dragged, under) note(word)(dragged.name, under and under.name or "-") end
end
local function at(object, x, y) units.near(object.localPosition, x - 960, y - 540, 0, 0.1) end

-- A Dragable keeps its distance from the finger, and finds what lies below it.
panels.control(panel, "slot", 500, 300)
local icon, dragable = panels.control(panel, "icon", 100, 100, "Dragable")
GameUtil.AddDragListener(dragable, names("begin"), names("old"), names("end"))
GameUtil.AddDragListener(dragable, nil, names("drag"), nil)
units.raises("LuaOnDragEnd: first param must be userdata", GameUtil.AddDragListener, 1)
units.raises("LuaOnDragEnd: fourth param must be function", GameUtil.AddDragListener, dragable, print, nil, 1)
press(100, 100)
move(120, 100)
move(520, 300)
release(520, 300)
heard("begin:icon:- drag:icon:- drag:icon:- end:icon:slot")
at(icon, 500, 300)

-- A list that is shown anew switches its items off and on: the finger holds its item still, and lets it go over the slot.
local function showAnew()
    icon:SetActive(false)
    icon:SetActive(true)
end
press(500, 300)
move(480, 300)
showAnew()
release(480, 300)
heard("begin:icon:- drag:icon:- end:icon:slot")
at(icon, 500, 300)

local _, view = panels.scrollView(panel, "list", 1500, 500)
dragable.followMousePos, dragable.scrollRect = false, view
press(500, 300)
move(500, 320)
showAnew()
move(500, 420)
release(500, 420)
heard("begin:icon:- drag:icon:- drag:icon:- end:icon:-")
at(icon, 500, 300)
assert(math.abs(view.normalizedPosition.y - 0.75) < 1e-3, view.normalizedPosition.y)

-- What is put away under the finger can be touched when it is back, and the view that it pulled returns to its end.
local glow = GameObject.New("glow")
glow:SetActive(false)
icon:AddComponent("QGUIBtnOnClickEventLogic").m_click_fx = glow
press(500, 300)
move(500, 320)
move(500, 900)
assert(glow.activeSelf and view.normalizedPosition.y < 0)
icon:SetActive(false)
assert(not glow.activeSelf)
release(500, 900)
icon:SetActive(true)
heard("begin:icon:- drag:icon:- drag:icon:-")
driver.wait(60)
assert(math.abs(view.normalizedPosition.y) < 1e-3, view.normalizedPosition.y)

-- The script may do so at once.
GameUtil.AddDragListener(dragable, showAnew)
press(500, 300)
move(500, 310)
release(500, 310)
heard("drag:icon:- end:icon:slot")
GameUtil.AddDragListener(dragable, function() icon:SetActive(false) end)
press(500, 300)
move(500, 320)
move(500, 900)
release(500, 900)
icon:SetActive(true)
heard("")
driver.wait(60)
assert(math.abs(view.normalizedPosition.y) < 1e-3, view.normalizedPosition.y)

GameUtil.AddDragListener(dragable, function() icon:DestroyImmediate() end)
press(500, 300)
move(500, 320)
release(500, 320)
heard("")
assert(icon.isnil)

local function drag(x, y, toX, toY)
    press(x, y)
    move(toX, toY)
    release(toX, toY)
end

-- A window without a graphic of its own follows the finger on its title, though the log complains.
local window = panels.box(panel, "window", 500, 300, 100, 100, "Dragable")
panels.control(window, "title", 50, 50)
drag(500, 300, 600, 300)
at(window, 600, 300)
units.logged("an image or a text was expected on window")

local dial, turner = panels.control(panel, "dial", 100, 700, "DragGameObject")
driver.wait()
assert(turner.Target == dial.transform)
local model = panels.panel("model", panel)
turner.Target = model.transform
drag(100, 700, 70, 720)
units.near(model.localEulerAngles, 0, 30, 0, 0.01)
turner.DragRotationX, turner.DragRotationY = true, false
drag(100, 700, 70, 680)
units.near(model.localEulerAngles, 20, 30, 0, 0.01)
turner.DragRotationX, turner.DragMove = false, true
drag(100, 700, 640, 480)
at(model, 640, 480)

local cursor, follower = panels.control(panel, "cursor", 0, 0, "DragImage")
driver.mouse(0, false, 110, 710)
driver.wait()
units.near(cursor.localPosition, 110 - 960, 710 - 540, cursor.localPosition.z, 0.1)
assert(follower:FindPointerOverUIObj(dial) and not follower:FindPointerOverUIObj(model))
cursor:DestroyImmediate()

select(2, panels.control(panel, "skill", 900, 100, "QGUIBtnOnClickEventLogic")).m_click_fx = glow
press(900, 100)
assert(glow.activeSelf)
release(900, 100)
assert(not glow.activeSelf)

-- The commit callback is called once.
local field, extend = panels.control(panel, "name", 1100, 100, "InputField", "InputFieldExtend")
extend:RegisterCommitCallback(function(input, text) note("commit")(input == field:GetComponent("InputField"), text) end)
for _ = 1, 2 do
    panels.tap(1100, 100)
    driver.text("a")
    driver.wait()
    panels.type("Return")
end
heard("commit:true:a")

local on, off = GameObject.New("on"), GameObject.New("off")
off:SetActive(false)
local function activator(sources, anyOf, whenHidden)
    local object, target = GameObject.New("rule"), GameObject.New("target")
    local rule = object:AddComponent("UIActivator")
    rule.objects, rule.anyOf, rule.whenHidden, rule.targets = sources, anyOf, whenHidden, { target }
    return target, object, rule
end
local _, failing = activator({ off })
local cases = {   -- expected, sources, anyOf, whenHidden
    { true, nil, true }, { true, {} }, { false, {}, true }, { false, { on, off } }, { true, { on, off }, true },
    { true, { on, off }, true, true }, { false, { on, off }, false, true }, { false, { failing } },
}
for i, case in ipairs(cases) do
    local target = activator(case[2], case[3], case[4])
    target:SetActive(not case[1])
    driver.wait()
    assert(target.activeSelf == case[1], "activator " .. i)
end
local _, first, firstRule = activator()
local blinking, second = activator({ first }, false, true)
firstRule.objects = { second }
driver.wait()
local before = blinking.activeSelf
driver.wait()
assert(blinking.activeSelf ~= before, "a circle reads the state of the frame before")

assert(on:GetUIUserData() == "" and on:AddComponent("UIUserData"):GetData() == "0")
off:SetUIUserData("sword")
on:GetComponent("UIUserData").data = 2.5
assert(off:Instantiate():GetUIUserData() == "sword" and on:GetUIUserData() == "2.5")
units.logged()
