-- Scripts talk to servers through the session hub, and hear what becomes of their connections.
local peer = require("peer")
local hub = ECGameSession.Instance()
local address = "127.0.0.1"

local events = {}
function OnConnectStateChanged(client, state, broken) events[#events + 1] = client .. ":" .. state .. broken end
function TickGame(dt) hub:Tick(dt) end

-- Waits for as many events and compares them, in order.
local function expect(...)
    local wanted = { ... }
    driver.wait(function() return #events >= #wanted end)
    assert(table.concat(events, " ") == table.concat(wanted, " "), table.concat(events, " "))
    events = {}
end

local received
local function receive(count)
    received = {}
    driver.wait(function()
        for _, value in ipairs(hub:GetProtocols() or {}) do received[#received + 1] = value end
        return #received >= 2 * count
    end)
    assert(#received == 2 * count)
end

-- Frames sent before the connection is made leave when it is, in order, whole, wherever their cursor is.
local port, server = peer.start()
local id = hub:ConnectToServer(address, port)
local first = peer.frame(7, "first")
first:unmarshal_uint()
hub:SendLuaProtocol(34, first, id)
for i = 2, 3 do hub:SendLuaProtocol(34, peer.frame(i, ("x"):rep(100000 * i)), id) end
expect(id .. ":00")
assert(hub:IsClientConnected(id) and hub:ConnectToServer(address, port) == id)
receive(3)
assert(received[1] == 34 and received[2]:getBytes() == first:getBytes())
assert(received[2]:unmarshal_uint() == 9 and received[2]:unmarshal_uint() == 7, "read from the length word on")
assert(received[6]:size() == 300008)
assert(hub:GetProtocols() == nil and hub:GetPing() == 0 and select("#", hub.GetProtocols(nil)) == 0)
assert(not pcall(hub.SendLuaProtocol, hub, 34, nil, id), "a frame must be a stream")
hub:SendLuaProtocol(34, first, id + 1)

-- A script may leave and come back while it is told of an event; what it left says no more.
local onEvent = OnConnectStateChanged
function OnConnectStateChanged(...)
    onEvent(...)
    OnConnectStateChanged = onEvent
    hub:DisConnectServer(id)
    assert(hub:ConnectToServer(address, port) == id and not hub:IsClientConnected(id))
end
hub:DisConnectServer(id)
expect(id .. ":11", id .. ":11", id .. ":00")
hub:SendLuaProtocol(34, first, id)
receive(1)

-- Events of one frame: at most one of each kind, and the last one tells how things stand.
hub:DisConnectServer(id)
hub:ConnectToServer(address, port)
local deadline = os.clock() + 5
repeat until hub:IsClientConnected(id) or os.clock() > deadline
hub:DisConnectServer(id)
expect(id .. ":00", id .. ":11")

-- A name leads to the server as well, but it is another client. The end of all: each is told, connected or not.
local named = hub:ConnectToServer("localhost", port)
assert(named ~= id)
expect(named .. ":00")
hub:SendLuaProtocol(34, first, named)
driver.wait(5)
hub:Close()
assert(hub:GetProtocols() == nil and not hub:IsClientConnected(named))
driver.wait()
table.sort(events)
local ends = { id .. ":11", named .. ":11" }
table.sort(ends)
expect(unpack(ends))

-- Nobody there: no server, no such name, no such port.
server:close()
for _, place in ipairs({ { address, port }, { "no.such.name.invalid", 80 }, { address, 70000 } }) do
    expect(hub:ConnectToServer(place[1], place[2]) .. ":12")
end

-- What networks do: a client sees events and frames, or nothing, but never half a frame.
local function try(options, frames, ...)
    local port, server = peer.start(options)
    local id = hub:ConnectToServer(address, port)
    for _ = 1, 2 do hub:SendLuaProtocol(34, first, id) end
    local wanted = { ... }
    for i, event in ipairs(wanted) do wanted[i] = id .. event end
    expect(unpack(wanted))
    receive(frames)
    hub:DisConnectServer(id)
    expect(id .. ":11")
    server:close()
end
try("--pieces 3", 2, ":00")
try("--silent 1", 0, ":00")
try("--close-after 1", 0, ":00", ":12")
try("--length 3", 0, ":00", ":12")
try("--length 4294967295", 0, ":00", ":12")
try("--length 1000000", 0, ":00")   -- it may still come

-- A slow reader holds nothing up.
port, server = peer.start("--read-pause 1")
id = hub:ConnectToServer(address, port)
for _ = 1, 50 do hub:SendLuaProtocol(34, peer.frame(1, ("x"):rep(10000)), id) end
receive(50)
hub:Close()
