-- Two clients on one server see each other come, walk and leave. Both run this script: anna starts the server and ben.
--! options --lua @SAMPLE@/packages/lua --size 320x180
local peer = require("peer")
local isBen = settings.userName == "ben"
driver.wait(function() return Scene.Find("walker") end)
local own = Scene.Find("walker")

local note, server, ben = os.getenv("NOTE")   -- a file that ben removes when he has seen enough
if not isBen then
    local port
    port, server = peer.start("--echo 0")
    note = os.tmpname()
    ben = io.popen(("NOTE=%s %s --set UserName=ben --set ServerIP=127.0.0.1 --set ServerPort=%d >&2 && echo good")
        :format(note, os.getenv("CLIENT"), port))
    SetUserName("anna", "", "127.0.0.1", port, 0)
    require("players").Join({ object = own }, settings)
end

local other
driver.wait(function()
    other = Scene.Find("player 1") or Scene.Find("player 2")
    return other
end)
local from = other.position
driver.wait(function() return (other.position - from):Length() > 0.8 end)
assert((other.position - own.position):Length() > 0.3, "there is a place for each")

-- The other wears a yellow jacket, and isn't always hidden. The camera's place and angles are those in the scene.
driver.wait(function()
    local chest = other.position - _Vector3Ctor_(0, 2.4 - 1.15, -6.2)
    local sin, cos = math.sin(math.rad(13)), math.cos(math.rad(13))
    local size = 90 / math.tan(math.rad(24)) / (chest.z * cos - chest.y * sin)
    local r, g, b = driver.pixel(160 + chest.x * size, 90 + (chest.y * cos + chest.z * sin) * size)
    return r > 150 and g > 100 and b < 60
end)

if isBen then
    os.remove(note)
    driver.wait(function() return not other.activeInHierarchy end)
else
    driver.wait(function() return not io.open(note) end)
    ECGameSession.Instance():Close()
    driver.wait(function() return not other.activeInHierarchy end)
    assert(ben:read("*a") == "good\n")
end
