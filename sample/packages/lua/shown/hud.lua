-- The panels that lie over the world.
local panel = require("panel")

local hud = {}

function hud.Start()
    panel.Open("joystick")
    panel.Open("portrait")
    panel.Open("bag_button")
    local actions = panel.Open("actions").object:GetComponent("RectTransform")

    -- The window takes the place of the action buttons.
    local slide
    panel.Open("menu").onSlide = function(isOpen, seconds)
        if slide then slide:Kill(false) end
        slide = DOSwingUtils.AnchorY(actions, isOpen and -actions.sizeDelta.y or 0, seconds)
    end
end

return hud
