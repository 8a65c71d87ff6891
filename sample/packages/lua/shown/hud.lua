-- The panels that lie over the world.
local panel = require("panel")

local hud = {}

function hud.Start()
    panel.Open("joystick")
    panel.Open("portrait")
    local bag = panel.Open("bag_button")
    local actions = panel.Open("actions").object:GetComponent("RectTransform")
    local menu = panel.Open("menu")

    -- The window takes the place of the action buttons, and of the bag.
    local slide
    function menu.onSlide(isOpen, seconds)
        if isOpen and bag.isOpen then bag:SetOpen(false) end
        if slide then slide:Kill(false) end
        slide = DOSwingUtils.AnchorY(actions, isOpen and -actions.sizeDelta.y or 0, seconds)
    end
    function bag.onOpen()
        if menu.isOpen then menu:SetOpen(false) end
    end
end

return hud
