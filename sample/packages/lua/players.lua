-- Everybody who plays on the same server: tells it where the host walks, and shows the others. A lost
-- connection is made anew.
local Character = require("character")
local messages = require("messages")
local visit = require("visit")

local players = { isInScene = false }

local reportTime = 120   -- milliseconds, about, between the client's reports of a moving host
local retryTime = 2      -- seconds from a lost connection to the next try
local frameType = 34   -- what the session hub calls a whole frame

local hub = ECGameSession.Instance()
local own, server, connection
local others = {}   -- by entity id

local function send(name, message)
    hub:SendLuaProtocol(frameType, messages.Write(name, message), connection)
end

local function connect()
    connection = hub:ConnectToServer(server.serverIP, server.serverPort)
end

function players.Join(host, settings)
    own, server = host, settings
    connect()
end

function players.Leave()
    if connection then hub:DisConnectServer(connection) end
    connection = nil
    hub:Tick(0)   -- the next connection has the same id, and would take this one's end for its own
    hub:ClearOldProtocols()
end

function OnConnectStateChanged(client, state)
    if client ~= connection then return end
    if state == 0 then
        send("CSEnterGame", { token = 0, account = server.userName })
        return
    end
    warn("the game goes on without its server")
    players.isInScene = false
    hub:ClearOldProtocols()   -- what it told last is over, too
    for id, other in pairs(others) do
        other:Leave()
        others[id] = nil
    end
    visit.After(retryTime, connect)
end

local function vector(pos) return _Vector3Ctor_(pos.x, pos.y, pos.z) end

local function place(character, pos)
    character.object.position = vector(pos.pos)
    character.object.eulerAngles = _Vector3Ctor_(0, pos.dir, 0)
end

local receive = {}

function receive.SCEnterGame(message)
    if message.errcode ~= 0 then return warn("the server refuses the login: error " .. message.errcode) end
    if message.pos then place(own, message.pos) end
    local pos = { pos = own.object.position, dir = own.object.eulerAngles.y }
    send("CSEnterScene", { token = 0, scene_id = message.scene_id, pos = pos })
end

function receive.SCEnterScene()
    players.isInScene = true
end

function receive.SCNewEntity(message)
    local other = Character.New("player " .. message.entity_id, "yellow", vector(message.pos.pos))
    place(other, message.pos)
    others[message.entity_id] = other
end

function receive.SCDelEntity(message)
    others[message.entity_id]:Leave()
    others[message.entity_id] = nil
end

-- The way there took UseTime. The character takes a little longer, and so walks on until the next report.
function receive.SCBroadCastPlayerMove(message)
    local other, goal, yaw = others[message.entity_id], vector(message.PosInfo), math.rad(message.FaceDir)
    local speed = GameUtil.DistanceH(other.object.position, goal) / (1.5 * message.UseTime / 1000)
    other:WalkTo(goal, math.max(speed, 1), function() other:Stop() end)
    other:Turn(_Vector3Ctor_(math.sin(yaw), 0, math.cos(yaw)))
end

-- The client calls this while the host moves.
function SendPlayerMove(x, y, z, yaw)
    if not players.isInScene then return end
    local direction = math.floor(yaw + 0.5) % 360
    send("CSMove", {
        operator_type = 0,
        pos = { x = x, y = y, z = z },
        face_dir = direction,
        move_dir = direction,
        time_stamp = os.time() * 1000,
        move_speed = 400,   -- hundredths of a unit a second
        move_steps = 1,
        use_time = reportTime,
    })
end

function players.Tick(dt)
    if not connection then return end
    local frames = hub:GetProtocols() or {}
    for i = 2, #frames, 2 do
        local name, message = messages.Read(frames[i])
        if receive[name] then receive[name](message) end
    end
    hub:Tick(dt)   -- last: a server may say why it hangs up
end

return players
