-- The host's dash leaves afterimages.
local Character = require("character")
local assets = require("assets")
local dash = require("shown.dash")

local afterimages = {}

-- Long before its first use: the component switches itself off when it starts.
local function prepare(character)
    if not character.isHost then return end
    local trail = character.object:AddComponent("CanYing")
    trail.interval, trail.fadeSpeed = 0.06, 0.4
    assets.Load("models/materials/afterimage.mat", function(material) trail.mat = material end)
end

local function leave(host, seconds)
    local trail = host.object:GetComponent("CanYing")
    trail.lifeCycle, trail.enabled = seconds, false
    trail.enabled = true
end

function afterimages.Start()
    Character.Watch(prepare, function() end)
    dash.Watch(leave)
end

return afterimages
