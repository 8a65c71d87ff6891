-- The server tells of another player and is gone in the same moment: that is heard, but nobody is left standing.
--! options --lua @SAMPLE@/packages/lua
local peer = require("peer")
local messages = require("messages")
local hub = ECGameSession.Instance()
local port, server = peer.start()   -- returns what it is sent

driver.wait(function() return Scene.Find("horseman") end)   -- the last figure to come: it would take a parked one
local players = require("players")
local function join()
    players.Join({ object = Scene.Find("walker") }, { userName = "anna", serverIP = "127.0.0.1", serverPort = port })
end
-- Leaving and coming back, as F5 does, is no loss.
join()
players.Leave()
join()
local connection = hub:ConnectToServer("127.0.0.1", port)
driver.wait(function() return hub:IsClientConnected(connection) end)
for _, line in ipairs(driver.log()) do assert(not line.text:find("without its server")) end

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
driver.wait(function() return not other.activeInHierarchy end)
driver.wait()
assert(not Scene.Find("player 2"))

-- Both figures are parked. One is the next that is wanted; left alone for ten seconds, it goes.
assert(GameUtil.GetResCacheCount() == 2)
local figure = require("figure").New("next", "red")
assert(figure.object == other and other.activeInHierarchy and GameUtil.GetResCacheCount() == 1)
figure:Leave()
driver.step(0.25)
driver.wait(48)
assert(other.isnil)
