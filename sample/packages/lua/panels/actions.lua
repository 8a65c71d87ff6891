-- The attack button and the three skills, which the keys 1 to 3 press too. After its use a shadow sweeps off a button,
-- which rests until then.
local panel = require("panel")
local skills = require("shown.skills")
local walker = require("shown.walker")

local Actions = {}

local coolDowns = {   -- by button: the slot of the client's clock, and milliseconds
    attack = { slot = 4, length = 800 },
    ["skill 1"] = { slot = 1, length = 2000 },
    ["skill 2"] = { slot = 2, length = 3000 },
    ["skill 3"] = { slot = 3, length = 4000 },
}
local keys = { ["skill 1"] = Key.Digit1, ["skill 2"] = Key.Digit2, ["skill 3"] = Key.Digit3 }

-- The dial hides itself at the end.
function Actions:Rest(button)
    local slot, dial = coolDowns[button].slot, self.object:FindChild(button .. "/sweep")
    GameUtil.UpdateCoolDownData(slot, coolDowns[button].length)
    GameUtil.AddQGUICoolDownComponent(dial, slot, true, nil, dial:FindChild("seconds"))
end

-- At the press, not at the release: a fight doesn't wait.
function Actions:onDown(button)
    local host = walker.host
    if not host or host.figure.isBusy or GameUtil.GetCoolDownData(coolDowns[button].slot) > 0 then return end
    if button == "attack" then
        skills.Attack()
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
