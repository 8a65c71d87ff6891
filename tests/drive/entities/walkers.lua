-- Components that move their objects by themselves: a patrol, a walk-in, and the robot that tests a map.
local units = require("units")
local v, at, note, heard = units.v, units.at, units.note, units.heard

local function newPatrol(order, idleTime, points)
    local object = GameObject.New("guard")
    local patrol = object:AddComponent("NpcPatrol")
    patrol:SetPatrolData(points or { v(5, 0, 0), v(6, 1, 0), v(6, 0, 1) }, order, idleTime, "idle", "walk")
    patrol.enabled = true
    return object, patrol
end

assert(not select(2, newPatrol(0, 0)).enabled and not select(2, newPatrol(3, 0, { v(1, 0, 0) })).enabled)

-- In a loop, with half a second at each point. It takes a point's height on arrival.
local guard = newPatrol(3, 0.5)
driver.wait(4) at(guard, 5.5, 0, 0)
driver.wait(4) at(guard, 6, 1, 0)
driver.wait(4) at(guard, 6, 1, 0)
driver.wait(4) at(guard, 6, 1, 0.5)
driver.wait(4 + 4 + 12) at(guard, 5, 0, 0)

-- Back and forth; the first walk is to where it stands.
local patrol
guard, patrol = newPatrol(2, 0)
driver.wait()
for _, x_y_z in ipairs({ { 6, 1, 0 }, { 6, 0, 1 }, { 6, 1, 0 }, { 5, 0, 0 }, { 6, 1, 0 } }) do
    driver.wait(8)
    at(guard, unpack(x_y_z))
end
patrol:SetPatrolData({}, 3, 0, "", "")
driver.wait(20) at(guard, 6, 0, 1)

-- A model with actions plays them.
guard = GameUtil.SyncLoad("models/adventurer/adventurer.prefab.z3kext"):Instantiate()
patrol = guard:AddComponent("NpcPatrol")
patrol:SetPatrolData({ v(0, 0, 0), v(1, 0, 0) }, 3, 1, "idle", "walk")
patrol.enabled = true
for _, action in ipairs({ "walk", "idle", "walk" }) do
    driver.wait(4)
    assert(guard:GetComponent("ActionComponent"):GetCurrActionName() == action)
    driver.wait(4)
end
guard:Destroy()

guard = newPatrol(1, 0)
local seen = {}
for _ = 1, 1000 do
    driver.wait()
    seen[guard.position.x .. " " .. guard.position.z] = true
end
assert(seen["5 0"] and seen["6 0"] and seen["6 1"])

-- The walk-in: a second to the anchor, a second for the quarter turn.
local anchor, guest = GameObject.New("anchor"), GameObject.New("guest")
anchor.position, anchor.eulerAngles = v(10, 0, 0), v(0, 90, 0)
guest.parent = anchor
local walkIn = guest:AddComponent("TavernEasyMoveComponent")
walkIn.startLocalPos = v(8, 0, 0)
walkIn:SwitchState(1, note("replaced"))
walkIn:SwitchState(1, function()
    note("first")()
    walkIn:SwitchState(2, note("second"))
end)
at(guest, 10, 0, -8) units.faces(guest, 0)
driver.wait(4) at(guest, 10, 0, -4)
driver.wait(8) at(guest, 10, 0, 0) units.faces(guest, 45) heard("")
driver.wait(4) units.faces(guest, 90) heard("first")
driver.wait(4) heard("second")

walkIn:SwitchState(1, "no function")
walkIn:SwitchState(0, note("stopped"))
at(guest, 10, 0, 0)
driver.wait(20) heard("")
walkIn:SwitchState(1, note("replaced"))
walkIn:SwitchState(7, note("goes on"))
driver.wait(20) heard("goes on")

local held = setmetatable({ note("destroyed") }, { __mode = "v" })
walkIn:SwitchState(1, held[1])
anchor:Destroy()
driver.wait(20) heard("")
collectgarbage()
assert(not held[1], "its function is released")
units.raises("nullobj call", walkIn.SwitchState, walkIn, 1)
units.logged()

-- The robot waits without a walkable place, walks round the wall, and tells where the ground has no collider.
local field = require("field")
local robot = GameObject.New("robot")
robot.position = v(18, 0, 8)
local move = robot:AddComponent("RobotMove")
move.PathMap = { v(20.5, 0, 0) }
driver.wait(3) at(robot, 18, 0, 8)
move.PathMap = { v(20.5, 0, 0), v(23, 0, 8), v(99, 0, 0) }
local farthest = 0
for _ = 1, 100 do
    local before = robot.position
    driver.wait()
    assert(GameUtil.DistanceH(before, robot.position) < 0.1001)
    farthest = math.max(farthest, robot.position.z)
end
at(robot, 23, 0, 8)
assert(farthest > 10.2 and #driver.log() == 0)
field:Destroy()
move.PathMap = { v(23, 0, 7.85) }
driver.wait(10)
local log = driver.log()
assert(#log == 2 and log[1].text == "寻路机器人走到这里掉下去了 X23,  Y0,  Z7.9", log[1].text)
