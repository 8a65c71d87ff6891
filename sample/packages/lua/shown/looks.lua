-- The key L steps through further image effects, and a plate names the one that is on.
local panel = require("panel")
local scenery = require("shown.scenery")
local walker = require("shown.walker")

local looks = {}

local all = {
    { name = "Depth of field", class = "EasyDof", set = function(dof)
        dof.focalTransform, dof.focalSize, dof.aperture, dof.blurSampleCount = walker.host.object.transform, 0.25, 0.55, 1
    end },
    { name = "Depth fog", class = "DepthFog", set = function(fog)
        fog.height, fog.heightDensity = 2.5, 9
    end },
    { name = "Caustics", class = "CausticsImageEffect", set = function(caustics)
        caustics.SunLight = scenery.sun:GetComponent("Light")
    end },
    { name = "Wiggle", class = "ImageEffectWiggleBlur", set = function() end },
    { name = "Death", class = "ImageEffectsHueSaturationValue", set = function(colors) colors.Death = true end },
}
local number = 0   -- in `all`; 0: none
local view, effect, plate

function looks.Next()
    if effect then effect:Destroy() end
    number = (number + 1) % (#all + 1)
    local look = all[number]
    plate = plate or panel.Template("look"):InstantiateWithParent(GUIRoot.GetQGUIRootObj().transform)
    plate:SetActive(look ~= nil)
    effect = look and view:AddComponent(look.class)
    if not look then return end
    look.set(effect)
    panel.Find(plate, "text", "Text").text = look.name
end

function looks.Start()
    view = Scene.FindWithTag("MainCamera")
end

function looks.Tick()
    if effect then effect.enabled = true end   -- some switch themselves off at their start
    if Input.KeyWentDown(Key.L) and walker.host and view.activeSelf and not panel.IsTyping() then looks.Next() end
end

return looks
