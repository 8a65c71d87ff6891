-- Somebody who walks round the world, and meets the other players on the server.
local Figure = require("figure")
local players = require("players")

local walker = {}
local figure

local function enter()
    figure = Figure.New("walker", "red")
    figure.object.position = _Vector3Ctor_(-0.9, 0, -1.2)
    figure.object.eulerAngles = _Vector3Ctor_(0, 75, 0)
    if settings.serverIP ~= "" then players.Join(figure, settings) end
end

function walker.Start()
    Figure.Load(enter)
end

function walker.Tick(dt)
    if not figure then return end
    local object = figure.object
    object.eulerAngles = object.eulerAngles + _Vector3Ctor_(0, 50 * dt, 0)
    object.position = object.position + object.forward * (1.3 * dt)
    figure:Move(1.3)
    players.Tick(dt)
end

return walker
