-- The joystick runs the host along the camera's axes. The server tells another player of its start, its way and its stop.
--! options --lua @SAMPLE@/packages/lua --size 640x360
local hud = dofile(os.getenv("DRIVE") .. "/sample/lua/hud.lua")
local messages, peer, players = require("messages"), require("peer"), require("players")
local hub = ECGameSession.Instance()
local port, server = peer.start("--echo 0")
driver.wait(function() return Scene.Find("walker") end)
local host = require("shown.walker").host

local heard, read = {}, messages.Read   -- lists of messages, by their names
function messages.Read(frame)
    local name, message = read(frame)
    heard[name] = heard[name] or {}
    table.insert(heard[name], message)
    if not heard.SCEnterScene or #heard.SCEnterScene == 1 and name == "SCEnterScene" then return name, message end
end
players.Join(host, { userName = "anna", serverIP = "127.0.0.1", serverPort = port })
driver.wait(function() return heard.SCEnterScene end)

-- The other player is a second connection, by the server's other name. The game doesn't get its messages.
function OnConnectStateChanged() end
local ben = hub:ConnectToServer("localhost", port)
hub:SendLuaProtocol(34, messages.Write("CSEnterGame", { token = 0, account = "ben" }), ben)
local place = { pos = _Vector3Ctor_(0, 0, 8), dir = 0 }
hub:SendLuaProtocol(34, messages.Write("CSEnterScene", { token = 0, scene_id = 1, pos = place }), ben)
driver.wait(function() return #heard.SCEnterScene == 2 end)

local function moves() return heard.SCBroadCastPlayerMove or {} end
local function off(move, position) return GameUtil.DistanceH(move.PosInfo, position) end

-- The camera looks east, so that its right is south.
local follow = GameUtil.GetMainCamera().camMain
follow.targetYaw = 180
follow:ForcePosition()
driver.wait(30)
assert(Scene.FindWithTag("MainCamera").forward.x > 0.9)

local start = host.object.position
hud.touch("began", "Joystick")
hud.touch("moved", "Joystick", 0.9, 0.5)
driver.wait(59)
assert(host.figure.loop == "run" and host.object.forward.z < -0.99)
local before = host.object.position
hud.touch("ended", "Joystick", 0.9, 0.5)
driver.wait(30)
local stop = host.object.position
assert(host.figure.loop == "idle" and GameUtil.Distance(before, stop) < 0.1)
assert(GameUtil.DistanceH(stop, start + _Vector3Ctor_(0, 0, -4)) < 0.1, tostring(stop))

driver.wait(function() return #moves() > 0 and off(moves()[#moves()], stop) < 0.001 end)
assert(off(moves()[1], start) < 0.1, "the start")
assert(#moves() >= 10 and #moves() <= 15, #moves())
for i = 2, #moves() - 1 do assert(moves()[i].PosInfo.z < moves()[i - 1].PosInfo.z, "the way") end
assert(moves()[#moves()].FaceDir == 180)
