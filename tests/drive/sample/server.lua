-- The game's server answers those who keep to the protocol and hangs up on the others.
--! options --lua @SAMPLE@/packages/lua
local peer = require("peer")
local messages = require("messages")
local hub = ECGameSession.Instance()
local port, server = peer.start("--echo 0")

local isBroken
function OnConnectStateChanged(client, state) isBroken = state == 1 end
function TickGame(dt) hub:Tick(dt) end

-- What comes back for these frames and a login: its error code, or "hung up".
local function try(...)
    local id, frames = hub:ConnectToServer("127.0.0.1", port)
    for _, frame in ipairs({ ... }) do hub:SendLuaProtocol(34, frame, id) end
    hub:SendLuaProtocol(34, messages.Write("CSEnterGame", { token = 0, account = "anna" }), id)
    driver.wait(function()
        frames = hub:GetProtocols()
        return frames or isBroken
    end)
    hub:DisConnectServer(id)
    driver.wait()
    isBroken = false
    if not frames then return "hung up" end
    return select(2, messages.Read(frames[2])).errcode
end

local place = { pos = _Vector3Ctor_(1, 2, 3), dir = 4 }
local enterScene = messages.Write("CSEnterScene", { token = 0, scene_id = 1, pos = place })
local function length(number)
    local frame = OctetsStream.OctetsStream()
    frame:marshal_uint(number)
    return frame:push_bytes("xx", 2)
end
for what, case in pairs({
    ["a login"] = { 0 },
    ["the keep-alive frame, and a message of no use here"] = { 0, peer.frame(0, "\16\0\0\0"), peer.frame(11100, "") },
    ["no account"] = { 100001, messages.Write("CSEnterGame", { token = 0, account = "" }) },
    ["a required member is missing"] = { "hung up", peer.frame(12000, "") },
    ["what is no message"] = { "hung up", peer.frame(13008, "\255\255\255") },
    ["out of turn"] = { "hung up", enterScene },
    ["a frame without a message id"] = { "hung up", length(2) },
    ["a length that nobody means"] = { "hung up", length(4294967295) },
}) do
    local answer = try(unpack(case, 2))
    assert(answer == case[1], what .. ": " .. answer)
end
