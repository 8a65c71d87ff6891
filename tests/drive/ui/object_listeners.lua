-- Script functions as listeners of events, through scene objects.
local units, panels = require("units"), require("panels")
local heard, note = units.heard, units.note
local panel = panels.panel("panel")
local _, slider = panels.control(panel, "slider", 100, 100, "Slider")
local _, toggle = panels.control(panel, "toggle", 300, 100, "Toggle")
local event = slider.onValueChanged
slider.maxValue = 1000
local function fire() slider.value = slider.value + 1 end
local function says(word) return function() note(word)() end end
local a, b = says("a"), says("b")
local function listen(...)
    panel:RemoveOzmicEventListeners()
    for _, f in ipairs({ ... }) do panel:AddOzmicEventListener(event, f) end
end

units.raises("bad param #2 to AddOzmicEventListener (EventBase expected, got invalid userdata)",
    panel.AddOzmicEventListener, panel, slider, a)
units.raises("bad param #3 to RemoveOzmicEventListener (function expected",
    panel.RemoveOzmicEventListener, panel, event)
units.raises("bad param #3 to CopyOzmicEventListener (GameObject expected", panel.CopyOzmicEventListener, panel, event)
assert(panel:RemoveOzmicEventListener(event, a) == false and not panel:GetComponent("LuaOzmicEventListener"))

listen(a, note("value"), a)
fire()
assert(panel:RemoveOzmicEventListener(event, a))
fire()
assert(panel:RemoveOzmicEventListener(event, a) and not panel:RemoveOzmicEventListener(event, a))
heard("a value:1 a value:2 a")

-- The middle one of three does something once; then the event is fired again.
local cases = {
    { "a x b a b", function(self) panel:RemoveOzmicEventListener(event, self) end },
    { "a x b x b", function() panel:RemoveOzmicEventListener(event, a) end },
    { "a x a x", function() panel:RemoveOzmicEventListener(event, b) end },
    { "a x b a x b a", function() panel:AddOzmicEventListener(event, a) end },
    { "a x c", function() listen(says("c")) end },
    { "a x a x b a x b", fire },
    { "a x a x b", function() panel:CopyOzmicEventListener(event, panel) end },
}
for _, case in ipairs(cases) do
    local deed = case[2]
    local function middle()
        note("x")()
        local now = deed
        deed = nil
        if now then now(middle) end
    end
    listen(a, middle, b)
    fire()
    fire()
    heard(case[1])
end
units.logged()

listen(function() error("broken") end, b)
fire()
heard("b")
local log = driver.log()
assert(#log == 2 and log[1].kind == "Error" and log[1].text:find("broken"))
assert(log[2].kind == "Error" and log[2].text:find("^LuaOzmicEventHandler failed to call callback: .*broken"))

-- A copy takes the functions of all events, and ends the target's own.
local target = panels.panel("target", panel)
local _, other = panels.control(panel, "other", 500, 100, "Toggle")
listen(a)
panel:AddOzmicEventListener(toggle.onValueChanged, b)
target:AddOzmicEventListener(event, says("old"))
target:CopyOzmicEventListener(other.onValueChanged, panel)
other.isOn = true
fire()
heard("a b a")
target:SetActive(false)
panel:RemoveOzmicEventListenersInChildren()
other.isOn, toggle.isOn = false, true
heard("")

-- They end with their object, at once.
target:AddOzmicEventListener(event, function() target:DestroyImmediate() end)
target:AddOzmicEventListener(event, b)
fire()
fire()
heard("")
units.logged()
