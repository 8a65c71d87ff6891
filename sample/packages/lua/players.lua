-- Everybody who plays on the same server: tells it where our own figure walks, and shows the others.
local Figure = require("figure")
local messages = require("messages")

local players = {}

local reportTime = 0.1   -- seconds between two reports of where we are
local frameType = 34     -- what the session hub calls a whole frame

local hub = ECGameSession.Instance()
local own, account, connection
local isInScene = false
local sinceReport = 0
local others = {}   -- by entity id

local function send(name, message)
    hub:SendLuaProtocol(frameType, messages.Write(name, message), connection)
end

function players.Join(figure, settings)
    own, account = figure, settings.userName
    connection = hub:ConnectToServer(settings.serverIP, settings.serverPort)
end

function OnConnectStateChanged(client, state)
    if state == 0 then
        send("CSEnterGame", { token = 0, account = account })
        return
    end
    warn("the game goes on without its server")
    isInScene = false
    hub:ClearOldProtocols()   -- what it told last is over, too
    for id, other in pairs(others) do
        other.figure:Leave()
        others[id] = nil
    end
end

local function place(figure, pos)
    figure.object.position = _Vector3Ctor_(pos.pos.x, pos.pos.y, pos.pos.z)
    figure.object.eulerAngles = _Vector3Ctor_(0, pos.dir, 0)
end

local receive = {}

function receive.SCEnterGame(message)
    if message.errcode ~= 0 then return warn("the server refuses the login: error " .. message.errcode) end
    if message.pos then place(own, message.pos) end
    local pos = { pos = own.object.position, dir = own.object.eulerAngles.y }
    send("CSEnterScene", { token = 0, scene_id = message.scene_id, pos = pos })
end

function receive.SCEnterScene()
    isInScene = true
end

function receive.SCNewEntity(message)
    local figure = Figure.New("player " .. message.entity_id, "yellow")
    place(figure, message.pos)
    others[message.entity_id] = { figure = figure, timeLeft = 0 }
end

function receive.SCDelEntity(message)
    others[message.entity_id].figure:Leave()
    others[message.entity_id] = nil
end

-- The way there took UseTime; the figure takes it as well, and so walks on until the next report.
function receive.SCBroadCastPlayerMove(message)
    local other, pos = others[message.entity_id], message.PosInfo
    other.goal, other.direction = _Vector3Ctor_(pos.x, pos.y, pos.z), message.FaceDir
    other.timeLeft = message.UseTime / 1000
end

local function follow(other, dt)
    if other.timeLeft <= 0 then return end
    local share = math.min(dt / other.timeLeft, 1)
    other.timeLeft = other.timeLeft - dt
    local object = other.figure.object
    local turn = (other.direction - object.eulerAngles.y + 180) % 360 - 180
    object.eulerAngles = object.eulerAngles + _Vector3Ctor_(0, turn * share, 0)
    local step = (other.goal - object.position) * share
    object.position = object.position + step
    other.figure:Move(step:Length() / dt)
end

local function report()
    local position = own.object.position
    local direction = math.floor(own.object.eulerAngles.y + 0.5) % 360
    send("CSMove", {
        operator_type = 0,
        pos = position,
        face_dir = direction,
        move_dir = direction,
        time_stamp = os.time() * 1000,
        move_speed = 130,   -- hundredths of a unit a second
        move_steps = 1,
        use_time = math.ceil(sinceReport * 1000),
    })
    sinceReport = 0
end

function players.Tick(dt)
    if not connection then return end
    hub:Tick(dt)
    local frames = hub:GetProtocols() or {}
    for i = 2, #frames, 2 do
        local name, message = messages.Read(frames[i])
        if receive[name] then receive[name](message) end
    end
    for _, other in pairs(others) do follow(other, dt) end
    sinceReport = sinceReport + dt
    if isInScene and sinceReport > reportTime then report() end
end

return players
