-- Every event of a panel arrives in its message table once, with its arguments, in order.
local units, panels = require("units"), require("panels")
local heard, press, move, release, tap = units.heard, panels.press, panels.move, panels.release, panels.tap

local panel, router = panels.panel("shop", nil, "QGUIMsgHandler")
local instance, only = {}, nil
-- Inherits a function for every plain name, or for those in `only`.
local messages = setmetatable({}, { __index = function(_, name)
    if name:find("Obj$") or (only and not only:find(" " .. name .. " ")) then return nil end
    if not only and (name == "tick" or name == "onUpdateSelected") then return nil end
    return function(self, ...)
        assert(self == instance)
        local arguments = { ... }
        for i, value in ipairs(arguments) do
            if type(value) == "number" then arguments[i] = math.floor(value * 1000 + 0.5) / 1000 end
        end
        units.note(name)(unpack(arguments))
    end
end })

local buy, button = panels.control(panel, "buy", 100, 100, "Button")
panels.control(panel, "bin", 300, 100, "Button")
local _, toggle = panels.control(panel, "sound", 100, 900, "Toggle")
local _, tab = panels.control(panel, "tab", 300, 900, "ToggleExt")
local _, dragTab = panels.control(panel, "dragTab", 500, 900, "ToggleExt")
dragTab.useDrag = true
panels.control(panel, "volume", 700, 900, "Slider")
local _, bar = panels.control(panel, "bar", 900, 900, "ScrollBar")
local _, dropdown = panels.control(panel, "quality", 1100, 900, "Dropdown")
panels.control(panel, "name", 1300, 900, "InputField")
local _, view, content = panels.scrollView(panel, "list", 1500, 500)
panels.control(content, "row", 100, 500, "Button")
local late = panels.control(panel, "late", 1700, 900, "Toggle")
late:SetActive(false)
driver.wait()
router:SetMsgTable(messages, instance)
router:Touch(panel)
router:Touch(panel)

press(100, 100)
heard("onEnter:buy onSelect:buy onDown:buy onDownDetail:buy:0:0:100:100 onInitializePotentialDrag:buy")
release(100, 100)
heard("onUp:buy onUpDetail:buy:0:0:100:100 onClick:buy onGuideClick:buy onExit:buy")

press(100, 100)
heard("onEnter:buy onDown:buy onDownDetail:buy:0:0:100:100 onInitializePotentialDrag:buy")
move(120, 105)
heard("onBeginDrag:buy:20:5:120:105 onDrag:buy:20:5:120:105")
move(300, 105)
heard("onExit:buy onEnter:bin onDrag:buy:180:0:300:105")
release(300, 105)
heard("onUp:buy onUpDetail:buy:0:0:300:105 onDrop:bin onEndDrag:buy:0:0:300:105 onExit:bin")

panels.type("Return")
panels.type("Escape")
panels.type("Down")
heard("onSubmit:buy onCancel:buy onMove:buy")
only = " tick onUpdateSelected "
driver.wait(2)
heard("onUpdateSelected:buy tick:shop onUpdateSelected:buy tick:shop")
only = " onDeSelect onScroll "
tap(960, 500)
driver.mouse(0, false, 300, 100)
driver.wheel(1)
driver.wait()
heard("onDeSelect:buy onScroll:bin")

only = " onBoolValueChanged onFloatValueChanged onIntValueChanged onStrValueChanged onEditEnd "
tap(100, 900)
tap(300, 900)
tap(725, 900)
heard("onBoolValueChanged:sound:true onBoolValueChanged:tab:true onFloatValueChanged:volume:0.75")
GameUtil.SetDropdownOptions(dropdown, { "low", 2, "high" })
bar.value = 0.5
dropdown.value = 2
toggle.interactable = false
toggle.isOn = false
heard("onFloatValueChanged:bar:0.5 onIntValueChanged:quality:2 onBoolValueChanged:sound:false")
tap(1300, 900)
driver.text("剑")
driver.wait()
panels.type("Return")
heard("onStrValueChanged:name:剑 onEditEnd:name:剑")
late:SetActive(true)
tap(1700, 900)
heard("onBoolValueChanged:late:true")

-- Who reports drags; a button in a scroll view leaves them to the view.
only = " onBeginDrag "
for x = 100, 1300, 200 do
    toggle.interactable = true
    press(x, 900)
    move(x, 920)
    release(x, 700)
end
heard("onBeginDrag:dragTab:0:20:500:920 onBeginDrag:volume:0:20:700:920 onBeginDrag:bar:0:20:900:920 "
    .. "onBeginDrag:name:0:20:1300:920")
only = " onBeginDrag onClick "
tap(1500, 500)
press(1500, 500)
move(1500, 520)
move(1500, 580)
release(1500, 580)
heard("onClick:row")
assert(view.normalizedPosition.y < 0.9)
only = " onRectValueChanged "
view.normalizedPosition = { x = 0, y = 0.5 }
driver.wait(3)
heard("onRectValueChanged:list:0:0.5")

-- A control that can't be used tells nothing.
only = " onEnter onDown onClick onUp "
button.interactable = false
tap(100, 100)
button.interactable, button.enabled = true, false
tap(100, 100)
buy:GetComponent("Button"):DestroyImmediate()
tap(100, 100)
heard("")

-- A touch on a panel doesn't reach the world.
OnClickScreen, only = function() units.note("world")() end, " onClick "
tap(300, 100)
tap(960, 500)
heard("onClick:bin world")
units.logged()
