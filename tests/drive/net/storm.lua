-- Servers that hang up at once, scripts that leave and come back while they are told of it, clients that change their
-- mind a thousand times: nothing hangs, and nothing is left over. Run it under the thread checker, too.
local peer = require("peer")
local hub = ECGameSession.Instance()
local fuzz = require("fuzz")

local function count(folder, pattern)
    local pipe = io.popen("ls -l /proc/$PPID/" .. folder .. " | grep -c " .. pattern)
    local number = pipe:read("*n")
    pipe:close()
    return number
end
local function sockets() return count("fd", "socket:") end
local function threads() return count("task", "^d") end

local servers = {}
for _, options in ipairs({ "", "--close-after 0", "--close-after 1 --pieces 5" }) do
    local port, pipe = peer.start(options)
    servers[#servers + 1] = { "127.0.0.1", port, pipe }
end
servers[#servers + 1] = { "127.0.0.1", 1 }   -- nobody there
servers[#servers + 1] = { "localhost", servers[1][2] }
local byId = {}
local function connect(server)
    local id = hub:ConnectToServer(server[1], server[2])
    byId[id] = server
    return id
end

connect(servers[1])   -- what the first connection makes stays
hub:Close()
local socketsBefore, threadsBefore = sockets(), threads()

local told = 0
function OnConnectStateChanged(id)
    told = told + 1
    local choice = fuzz.random(4)
    if choice ~= 1 then hub:DisConnectServer(id) end
    if choice ~= 2 then connect(byId[id]) end
    hub:SendLuaProtocol(34, peer.frame(choice, ("x"):rep(choice * 100)), id)
end
function TickGame(dt)
    hub:Tick(dt)
    hub:GetProtocols()
end
driver.step(0.001)
for i = 1, fuzz.rounds(1000) do
    local id = connect(servers[fuzz.random(#servers)])
    hub:SendLuaProtocol(34, peer.frame(i, "storm"), id)
    if i % 3 ~= 0 then hub:DisConnectServer(id) end
    if i % 5 == 0 then driver.wait() end
    if i % 100 == 0 then
        local before = told
        driver.wait(function() return told > before + 20 end)
    end
    if i % 250 == 0 then hub:Close() end
end

-- What is still under way is told once more, and is over.
function OnConnectStateChanged() end
hub:Close()
driver.wait()
assert(sockets() == socketsBefore, "every socket is closed")
driver.wait(function() return threads() <= threadsBefore end)   -- a name may still be looked up

local id = connect(servers[1])
driver.wait(function() return hub:IsClientConnected(id) end)
hub:Close()
