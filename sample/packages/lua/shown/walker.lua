-- Somebody who walks round the world, and meets the other players on the server.
local Figure = require("figure")
local players = require("players")

local walker = {}
local figure

local function enter()
    figure = Figure.New("walker", "coat")
    figure.object.position = _Vector3Ctor_(-0.9, 0, -1.2)
    figure.object.eulerAngles = _Vector3Ctor_(0, 75, 0)
    if settings.serverIP ~= "" then players.Join(figure, settings) end
end

function walker.Start()
    Figure.Load(enter)
end

function walker.Tick(dt)
    if not figure then return end
    figure:Walk(1.3 * dt, 50 * dt)
    players.Tick(dt)
end

return walker
