-- The host: the player's own character. It runs with W A S D or to where the ground is clicked, and meets the other
-- players on the server.
local Character = require("character")
local camera = require("shown.camera")
local players = require("players")

local walker = {}

local speed = 4   -- units a second
local feeler = 0.45   -- how far ahead the keys aim: less than half of any wall with its margins
local host
local isSteered = false

-- The client's reports stop a little before the host does.
local function reportStop()
    local p = host.object.position
    SendPlayerMove(p.x, p.y, p.z, host.object.eulerAngles.y)
end

-- A path ends at the nearest walkable point: so the host slides along walls, the slower the steeper it meets them.
local function steer(direction)
    local from = host.object.position
    local path = RecastMove.findPath(from, from + direction * (feeler / direction:Length()))
    local way = #path > 0 and GameUtil.DistanceH(from, path[#path]) or 0
    host:Turn(direction)
    if way < feeler / 5 then return host:Stop() end
    host:WalkTo(path[#path], speed * math.min(way / feeler, 1))
end

-- A press becomes a click when it ends without having dragged the camera.
local pressed
function OnClickScreen(position) pressed = position end
function OnTouchMoved() pressed = nil end
function OnTouchZoom() pressed = nil end
function OnTouchUp()
    local ground = host and pressed and camera.GroundAt(pressed)
    pressed = nil
    if ground then host:GoTo(ground, speed, reportStop) end
end

local function enter()
    host = Character.New("walker", "red", _Vector3Ctor_(-0.9, 0, -1.2), true)
    host.object.eulerAngles = _Vector3Ctor_(0, 150, 0)
    walker.host = host
    camera.Follow(host.object)
    if settings.serverIP ~= "" then players.Join(host, settings) end
end

function walker.Start()
    Character.Load(enter)
end

function walker.Tick(dt)
    if not host then return end
    local direction = camera.Direction(Input.RawAxis("Horizontal"), Input.RawAxis("Vertical"))
    local wasSteered = isSteered
    isSteered = direction:Length() > 0
    if isSteered then
        steer(direction)
    elseif wasSteered then
        host:Stop()
        reportStop()
    end
    players.Tick(dt)
end

return walker
