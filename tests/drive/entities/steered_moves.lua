-- The host walks by joystick and to a point, and reports. Frames last 1/16 s: a report is due in every second one.
local units, panels = require("units"), require("panels")
local v, heard, note = units.v, units.heard, units.note
require("field")
driver.step(1 / 16)
GUIJoystickPress, GUIJoystickValueChange = function() end, function() end
local function rounded(n) return math.floor(n * 100 + 0.5) / 100 end
function SendPlayerMove(x, _, z, yaw) note("move")(rounded(x), rounded(z), rounded(yaw)) end
function SendPlayerMoveDir(x, _, z) note("dir")(rounded(x), rounded(z)) end
local Joystick = 5

local count = 0
local function newHost(x, z)
    local host = units.new(x, 0, z, true)
    count = count + 1
    units.collider(host, count, 0.5)
    GameUtil.RestHostComponentInfo()
    return host
end
local function at(object, x, z) units.near(v(object.position.x, 0, object.position.z), x, 0, z) end

local host = newHost(0, 0)
local model = GameObject.New("model")
model.parent = host
model:AddComponent("Animator")
driver.wait()

-- Without the joystick there is only the start, whose forecast runs along the facing, and the stop.
units.near(GameUtil.GetHPJoystickMoveDir(), 0, 0, 0)
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, true, note("end"))
driver.wait(4)
GameUtil.RemoveBehavior(host, Joystick)
heard("move:0:0.25:0 move:0:0:0 end:0")

-- The camera looks down along +x, so its right is -z.
local _, stick = panels.joystick()
panels.press(200, 299.999)
units.near(GameUtil.GetHPJoystickMoveDir(), 0, 0, 0)
local camera = GameObject.New("Main Camera")
camera.parent = GameObject.New("Main Camera Root")
camera:AddComponent("Camera")
camera.eulerAngles = v(45, 90, 0)
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, false)
driver.wait(4)
GameUtil.RemoveBehavior(host, Joystick)
heard("move:0:0.25:0 move:0.5:0:0 move:1:0:0 move:1:0:0")
panels.release(200, 300)

function SendPlayerMove() end
panels.press(250, 200)
units.near(GameUtil.GetHPJoystickMoveDir(), 0, 0, -1)
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, false)
GameUtil.ChangeHPJoystickMoveSpeed(host, 16)
driver.wait(4)
at(host, 1, -1)
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, true)
driver.wait(4)
at(host, 1, 0)

-- Neither the host nor its forecast passes the wall.
local farthest = 0
function SendPlayerMove(x) farthest = math.max(farthest, x) end
panels.move(200, 300)
GameUtil.AddHPJoystickMoveBehavior(host, 8, 2, false, false, false)
driver.wait(60)
assert(host.position.x > 18.5 and host.position.x < 20 and farthest > 18.5 and farthest < 20, host.position.x)

-- A report after a long silence settles the timer.
local reports = 0
function SendPlayerMove() reports = reports + 1 end
stick.gameObject.name = "away"
driver.step(0.25)
driver.wait(300)
driver.step(1 / 16)
stick.gameObject.name = "Joystick"
driver.wait(5)
assert(reports == 3, reports)
GameUtil.RemoveBehavior(host, Joystick)

function SendPlayerMove(x, _, z, yaw) note("move")(rounded(x), rounded(z), rounded(yaw)) end
host.position = v(0, 0, 0)
GameUtil.SwitchMoveByServer(true)
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, false)
driver.wait(4)
GameUtil.RemoveBehavior(host, Joystick)
GameUtil.SwitchMoveByServer(false)
heard("dir:1:0 dir:1:0")
at(host, 0, 0)

-- While the client moves on its own, neither move reports.
ECDebug.IsClientMove = true
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, false)
driver.wait(4)
at(host, 1, 0)
GameUtil.AddHPAutoMoveBehavior(host, v(0, 0, 0), 4)
driver.wait(5)
ECDebug.IsClientMove = false
heard("")
at(host, 0, 0)

-- Without an animator it moves in silence; without a collider it stays.
local mute, ghost = newHost(0, -20), units.new(0, 0, -30, true)
for _, object in ipairs({ mute, ghost }) do
    GameUtil.AddHPJoystickMoveBehavior(object, 4, 2, false, false, false)
    driver.wait(4)
    GameUtil.RemoveBehavior(object, Joystick)
end
at(mute, 1, -20)
at(ghost, 0, -30)
heard("")

-- To a point. The second host gets the behaviour that the first one has used.
units.raises("AddHPAutoMoveBehavior: param 4 must be float", GameUtil.AddHPAutoMoveBehavior, host, v(1, 0, 0), 5, print)
GameUtil.RestHostComponentInfo()
GameUtil.AddHPAutoMoveBehavior(host, v(1.1, 0, 0), 4, 0, note("end"))
units.faces(host, 90)
driver.wait(6)
heard("move:0.5:0:90 move:1:0:90 move:1.1:0:90 end:1")
GameUtil.AddHPAutoMoveBehavior(mute, v(1, 0, -20.15), 0.01, 0, note("end"))
driver.wait()
heard("move:1:-20.15:-180 end:1")
at(host, 1.1, 0)

-- Pushed aside, it takes a frame to aim anew.
function SendPlayerMove() end
GameUtil.AddHPAutoMoveBehavior(host, v(5, 0, 0), 4, 0, note("end"))
driver.wait()
host.position = v(5, 0, 2)
driver.wait()
at(host, 5, 2)
units.faces(host, 180)
driver.wait(9)
at(host, 5, 0)
heard("end:1")

-- Hit into the air below the bridge, he walks on below it, and so do his reports.
host.position = v(-30, 0, 23)
GameUtil.AddForceMoveBehavior(host, v(0, 0, 0), 0.75, 2, 0, 1e15, host.position, 0, 0, false)
driver.wait(6)
units.close(host.position.y, 2)
function SendPlayerMove(_, y) units.close(y, 0) end
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, false)
driver.wait(4)
units.at(host, -29, 0, 23)
GameUtil.RemoveBehavior(host, Joystick)
host.position = v(5, 0, 0)

-- A report may start the next move, or destroy the host.
function SendPlayerMove()
    function SendPlayerMove() end
    GameUtil.AddHPAutoMoveBehavior(host, v(5, 0, 3), 4, 0, note("second"))
end
GameUtil.AddHPAutoMoveBehavior(host, v(5, 0, -3), 4, 0, note("first"))
driver.wait(20)
heard("first:0 second:1")
at(host, 5, 3)
GameUtil.AddHPJoystickMoveBehavior(host, 4, 2, false, false, false)
function SendPlayerMove()
    function SendPlayerMove() end
    host:DestroyImmediate()
end
driver.wait(4)
assert(host.isnil)
units.logged()

-- A unit in his way pushes the host aside, and he goes on from there.
function SendPlayerMove() end
host = newHost(0, 0)
units.collider(units.new(5, 0, 0.3), 9, 1, 2)
GameUtil.AddHPAutoMoveBehavior(host, v(10, 0, 0), 8, 0, note("there"))
for _ = 1, 40 do
    local x = host.position.x
    driver.wait()
    assert(host.position.x - x < 0.6, "he jumped to " .. host.position.x)
end
at(host, 10, 0)
heard("there:1")

-- A wall holds him up on the ground, also when frames are long.
driver.step(0.1)
host.position = v(10, 0, 0)
GameUtil.AddHPAutoMoveBehavior(host, v(30, 0, 0), 8, 0, note("held up"))
driver.wait(45)
assert(host.position.x > 19 and host.position.x < 20 and host.position.y == 0, host.position.y)
heard("held up:1")
