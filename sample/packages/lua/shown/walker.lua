-- The host: the player's own character. It runs as the joystick says or to where the ground is clicked, and meets the
-- other players on the server.
local Character = require("character")
local camera = require("shown.camera")
local players = require("players")

local walker = {}   -- `onClick`, when it is set, gets the clicked point of the ground in place of the host

local speed = 4   -- units a second
local joystickMove = 5   -- the slot of that behaviour
local host
local isSteered = false

-- On the way to a point, the client's reports stop a little before the host does.
local function reportStop()
    local p = host.object.position
    SendPlayerMove(p.x, p.y, p.z, host.object.eulerAngles.y)
end

-- While the joystick is held, the client moves the host by it along the camera's axes, and reports start, way and stop.
function walker.Steer(isHeld)
    if not host or isHeld == isSteered then return end
    isSteered = isHeld
    if isHeld then
        GameUtil.AddHPJoystickMoveBehavior(host.object, speed, speed, false, false, false)
    else
        GameUtil.RemoveBehavior(host.object, joystickMove)
        host:Stop()
    end
end

-- How far the stick is pushed, from 0 to 1. The move neither turns nor animates the host.
function walker.SetPace(pace)
    if not isSteered then return end
    host.figure:Move(speed * pace)
    if pace > 0 then host:Turn(GameUtil.GetHPJoystickMoveDir()) end
end

-- Returns false while the host is steered.
function walker.GoTo(goal, pace)
    if not isSteered then host:GoTo(goal, pace, reportStop) end
    return not isSteered
end

-- A press becomes a click when it ends without having dragged the camera. One on a toolkit widget has selected that.
local pressed
function OnClickScreen(position)
    local widget = UICamera.selectedObject
    pressed = not (widget and widget.activeInHierarchy) and position
end
function OnTouchMoved() pressed = nil end
function OnTouchZoom() pressed = nil end
function OnTouchUp()
    local ground = host and pressed and not isSteered and GameUtil.GetMainCamera().enabled and camera.GroundAt(pressed)
    pressed = nil
    if not ground then return end
    if walker.onClick then walker.onClick(ground) else host:GoTo(ground, speed, reportStop) end
end

local function enter()
    host = Character.New("walker", "red", _Vector3Ctor_(-0.9, 0, -1.2), true)
    host.object.eulerAngles = _Vector3Ctor_(0, 150, 0)
    host.object:AddComponent("CustomColliderComponent")   -- the joystick move goes through it
    function host.onTurned()   -- after a short way he still turns when he stands
        if host and host.figure.loop == "idle" then reportStop() end
    end
    walker.host = host
    camera.Follow(host.object)
    if settings.serverIP ~= "" then players.Join(host, settings) end
end

function walker.Start()
    Character.Load(enter)
end

function walker.Tick(dt)
    players.Tick(dt)
end

function walker.Stop()
    walker.Steer(false)
    host = nil   -- the joystick reports its release when it is destroyed
    players.Leave()
end

return walker
