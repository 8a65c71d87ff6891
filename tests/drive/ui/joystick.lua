-- The joystick under fingers and keys, and what it tells the scripts.
local units, panels = require("units"), require("panels")
local heard, note, press, move, release = units.heard, units.note, panels.press, panels.move, panels.release
local function rounded(v) return math.floor(v * 100 + 0.5) / 100 end
GUIJoystickPress = note("press")
function GUIJoystickValueChange(x, y) note("value")(rounded(x), rounded(y)) end
driver.step(0.02)

local object, stick = panels.joystick()
heard("press:false")
local knob, knobRectangle = panels.box(object, "knob", 100, 100, 50, 50)
local arrow, arrowRectangle = panels.box(object, "arrow", 100, 100, 50, 50)
stick.JoystickGraphic, stick.JoystickRotate = knobRectangle, arrowRectangle

-- A press deflects by its distance, a drag fully; one report a frame.
press(250, 200)
driver.wait()
heard("value:0.25:0 press:true value:0.25:0")
units.near(knob.localPosition, 60, 0, 0, 0.1)
units.near(knob.localEulerAngles, 0, 0, 360 - 72, 0.1)
units.near(arrow.localEulerAngles, 0, 0, 270, 0.1)
move(200, 203)
heard("value:0:1")

-- A second finger works a button meanwhile; neither it nor a key disturbs the stick.
local panel, router = panels.panel("skills", nil, "QGUIMsgHandler")
panels.control(panel, "attack", 1700, 200, "Button")
panels.control(panel, "chat", 1700, 900, "InputField")
router:SetMsgTable({ onClick = function(_, name) note("click")(name) end }, {})
router:Touch(panel)
driver.key("a", true)
panels.tap(1700, 200, 2)
panels.tap(150, 150, 2)
driver.key("a", false)
heard("value:0:1 click:attack value:0:1 value:0:1 value:0:1")

-- It springs back by halves at this frame time, through the dead zone, and then is silent.
release(900, 900)
driver.wait(10)
heard("press:false value:0:0.25 value:0:0.06 value:0:0.02 value:0:0 value:0:0 value:0:0 value:0:0")
driver.step(0.1)
press(200, 290)
release(200, 290)
driver.wait()
heard("value:0:0.81 press:true press:false value:0:0")

driver.key("w", true)
driver.key("d", true)
driver.wait()
assert(stick.IsPressed)
panels.tap(150, 200)
driver.key("w", false)
driver.key("d", false)
driver.wait(2)
heard("press:true value:0.71:0.71 value:0.71:0.71 value:0.71:0.71 press:false")
panels.tap(1700, 900)
panels.type("w")
heard("click:chat")
stick:SetAxis({ x = 0 / 0, y = 1 })
heard("value:0:0")
units.at(knob, knob.parent.position.x, knob.parent.position.y, knob.parent.position.z)

-- A floating one comes to the finger, and goes home afterwards.
object:DestroyImmediate()
heard("press:false")
GUIJoystickPress, GUIJoystickValueChange = function() end, function() end
object, stick = panels.box(panel, "floating", 400, 400, 800, 800, "Image", "VirtualJoystick")
local group, groupRectangle = panels.box(object, "group", 0, 0, 200, 200)
local back, backRectangle = panels.box(object, "back", 150, 150, 200, 200)
stick.JoystickGroup, stick.JoystickBack = groupRectangle, backRectangle
stick.IsRelocation, stick.IsAutoHide = true, true
press(500, 600)
units.near(group.localPosition, 100, 200, group.localPosition.z, 0.1)
assert(group.activeSelf and not back.activeSelf and stick.JoystickAxis.x == 0 and stick.JoystickAxis.y == 0)
move(470, 640)
assert(rounded(stick.JoystickAxis.x) == -0.6 and rounded(stick.JoystickAxis.y) == 0.8)
release(470, 640)
units.near(group.localPosition, -250, -250, 0)
assert(back.activeSelf and not group.activeSelf)
units.logged()

-- One that is its own group, back, or both, never vanishes; two that switch each other come to an end.
local own, ownStick = panels.box(panel, "own", 900, 200, 200, 200, "Image", "VirtualJoystick")
local other, otherStick = panels.box(panel, "other", 1200, 200, 200, 200, "Image", "VirtualJoystick")
ownStick.IsAutoHide, otherStick.IsAutoHide = true, true
for _, case in ipairs({ { own, own }, { other, own } }) do
    ownStick.JoystickGroup, ownStick.JoystickBack = case[1].transform, case[2].transform
    press(900, 200)
    release(900, 200)
    assert(own.activeSelf)
    own:SetActive(false)
    own:SetActive(true)
    assert(own.activeSelf)
end
otherStick.JoystickGroup, otherStick.JoystickBack = own.transform, other.transform
own:SetActive(false)
other:SetActive(false)
own:SetActive(true)
units.logged()

-- Scripts that fail change nothing; one may destroy it.
function GUIJoystickPress() error("stuck") end
press(500, 600)
assert(stick.IsPressed)
units.logged("stuck")
GUIJoystickPress = note("press")
function GUIJoystickValueChange() object:DestroyImmediate() end
move(600, 600)
release(600, 600)
heard("press:false")
units.logged()
