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
    require("players").Join(require("shown.walker").host, settings)
end

local other
driver.wait(function()
    other = Scene.Find("player 1") or Scene.Find("player 2")
    return other
end, 60)
assert((other.position - own.position):Length() > 0.3, "there is a place for each")

-- Each runs off to the north, and the other's client follows its reports to where it stops.
require("shown.walker").host:GoTo(_Vector3Ctor_(isBen and -3 or 1, 0, 5), 4)
local goal = _Vector3Ctor_(isBen and 1 or -3, 0, 5)
driver.wait(function() return (other.position - goal):Length() < 0.6 end, 30)

-- The other wears a yellow coat, and isn't always hidden.
local view = Scene.FindWithTag("MainCamera")
driver.wait(function()
    local chest = other.position + _Vector3Ctor_(0, 1.1, 0) - view.position
    local function along(axis) return chest.x * axis.x + chest.y * axis.y + chest.z * axis.z end
    local size = 90 / math.tan(math.rad(view:GetComponent("Camera").fieldOfView / 2)) / along(view.forward)
    local r, g, b = driver.pixel(160 + along(view.right) * size, 90 + along(view.up) * size)
    return r > 100 and g > 0.6 * r and g < r and b < 0.35 * r
end, 30)

if isBen then
    os.remove(note)
    driver.wait(function() return not other.activeInHierarchy end, 30)
else
    driver.wait(function() return not io.open(note) end, 30)
    ECGameSession.Instance():Close()
    driver.wait(function() return not other.activeInHierarchy end)
    assert(ben:read("*a") == "good\n")
end
