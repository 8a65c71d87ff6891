-- The animations that scripts can't set up play as their template says, each copy with its own objects.
local units = require("units")
local template = GameUtil.SyncLoad("ui/animations.prefab.z3kext")
local copies = { template:Instantiate(), template:Instantiate() }

-- The frames are 8 and 24 pixels wide.
local function shows(expected)
    for _, copy in ipairs(copies) do
        local function width(name) return copy:FindDirect(name):GetComponent("RectTransform").sizeDelta.x end
        local on, off = copy:FindDirect("on").activeSelf, copy:FindDirect("off").activeSelf
        local found = ("sprites %g, frames %g, %s, bar %g"):format(width("sprites"), width("frames"),
            on == off and "both or none" or on and "on" or "off", copy:FindDirect("bar"):GetComponent("Slider").value)
        assert(found == expected, found)
    end
end
driver.wait(4)
shows("sprites 24, frames 24, on, bar 0.5")
driver.wait(4)
shows("sprites 24, frames 8, off, bar 0.75")
assert(not copies[1]:FindDirect("sprites"):GetComponent("QGUISpriteAnimation").enabled, "it has played to its end")
units.logged()
