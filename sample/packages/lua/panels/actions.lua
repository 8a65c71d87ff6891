-- The attack button and the three skills, which the keys 1 to 3 press too. After its use a shadow sweeps off a button,
-- which rests until then.
local panel = require("panel")
local skills = require("shown.skills")
local walker = require("shown.walker")

local Actions = {}

local restTimes = { attack = 0.8, ["skill 1"] = 2, ["skill 2"] = 3, ["skill 3"] = 4 }   -- seconds
local keys = { ["skill 1"] = Key.Digit1, ["skill 2"] = Key.Digit2, ["skill 3"] = Key.Digit3 }

function Actions:Created()
    self.isResting = {}   -- by button
end

function Actions:Rest(button)
    local shadow = panel.Find(self.object, button .. "/sweep", "Image")
    shadow.fillAmount, self.isResting[button] = 1, true
    DOSwingUtils.FillAmount(shadow, 0, restTimes[button], 1, function() self.isResting[button] = false end)
end

-- At the press, not at the release: a fight doesn't wait.
function Actions:onDown(button)
    local host = walker.host
    if self.isResting[button] or not host or host.figure.isBusy then return end
    if button == "attack" then
        host.figure:Play("attack")
    elseif not skills.Cast(tonumber(button:match("%d"))) then
        return
    end
    self:Rest(button)
end

function Actions:tick()
    for button, key in pairs(keys) do
        if Input.KeyWentDown(key) and not panel.IsTyping() then self:onDown(button) end
    end
end

return Actions
