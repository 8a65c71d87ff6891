-- The server tells of another player and is gone before the game has heard of that: nobody is left standing.
--! options --lua @SAMPLE@/packages/lua
local peer = require("peer")
local messages = require("messages")
local hub = ECGameSession.Instance()
local port, server = peer.start()   -- returns what it is sent

require("players").Join({ object = Scene.Find("walker") }, { userName = "anna", serverIP = "127.0.0.1", serverPort = port })
local connection = hub:ConnectToServer("127.0.0.1", port)
driver.wait(function() return hub:IsClientConnected(connection) end)

local place = { pos = _Vector3Ctor_(1, 2, 3), dir = 4 }
local function tell(id)
    hub:SendLuaProtocol(34, messages.Write("SCNewEntity", { entity_id = id, pos = place }), connection)
end
tell(1)
local other
driver.wait(function()
    other = Scene.Find("player 1")
    return other
end)
tell(2)
os.execute("sleep 0.1")   -- meanwhile the answer comes
server:close()
repeat until not hub:IsClientConnected(connection)
driver.wait(function() return other.isnil end)
driver.wait()
assert(not Scene.Find("player 2"))
