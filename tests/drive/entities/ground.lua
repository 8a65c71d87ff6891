-- Moves on the field: up its ramp, and against its wall.
local u = require("units")
require("field")
local util, v, note, heard = GameUtil, u.v, u.note, u.heard
local future, zero = 1e15, v(0, 0, 0)
local function ramp(x) return (x + 45) / 2 end
local function atWall(object) return object.position.x > 19 and object.position.x < 19.75 end

-- What follows the ground, and how far above it.
for name, case in pairs({
    shadow = { function(o) util.AddShadowMoveBehavior(o, v(-36, 100, 23), 8, 0, 0, 0) end, 0 },
    point = { function(o) util.AddHPMoveBehavior(o, v(-36, 100, 23), 8, false) end, 0 },
    floor = { function(o) util.AddForceMoveBehavior(o, v(8, 0, 0), 1, 9, 0, future, o.position, 1, 0.5, false) end, 0.5 },
    terrain = { function(o) util.AddForceMoveBehavior(o, v(8, 0, 0), 1, 9, 0, future, o.position, 2, -1, true) end, -1 },
    falling = { function(o) util.AddForceMoveBehavior(o, v(8, -1, 0), 1, 0, 0, future, o.position, 0, 0, true) end, 0 },
    charge = { function(o) util.AddChargeBehavior(o, v(8, 0, 0), 1, 0, 0, 0, 0, false) end, 0 },
}) do
    local unit = u.new(0, 0, 0)
    util.NotifyObjectPos(unit, v(-44, 0, 23))
    u.at(unit, -44, 0.5, 23)
    case[1](unit)
    for x = -43, -37 do
        driver.wait()
        local ok, message = pcall(u.at, unit, x, ramp(x) + case[2], 23, 0.01)
        assert(ok, name .. ": " .. tostring(message))
    end
end

-- Off the map a point move keeps the last height that it had.
local stray = u.new(60, 0, 0)
driver.wait()
util.AddHPMoveBehavior(stray, v(70, 0, 0), 8, false)
driver.wait()
u.at(stray, 61, ramp(-37), 0, 0.01)

-- Below the bridge one stays below it.
local unit = u.new(-30, 0, 18)
util.AddShadowMoveBehavior(unit, v(-30, 0, 28), 8, 0, 0, 0)
driver.wait(5)
u.at(unit, -30, 0, 23)

-- Also who is thrown into the air there, even in the middle of a hop, or charges through. Who leaps onto the deck from
-- outside gets there.
local function knockUp(height, kind, above)
    return function(o)
        local at = o.position
        util.AddForceMoveBehavior(o, zero, 0.75, height, 0, future, at, kind or 0, above or 0, false)
    end
end
local function push(speed, height, isFree)
    return function(o) util.AddForceMoveBehavior(o, v(0, 0, speed), 1, height, 0, future, o.position, 0, 0, isFree) end
end
local function charge(speed, height, passed, eased)
    return function(o) util.AddChargeBehavior(o, v(0, 0, speed), 1, height, passed or 0, 0, 0, eased or false) end
end
local function walk(o) util.AddShadowMoveBehavior(o, v(-30, 0, 28), 1, 0, 0, 0) end
local function sendOn(x, z)
    return function(o) util.MoveAndTurn(o:GetComponent("ECObjectComponent"), x, z, 4, 90, 360) end
end
local function pullUp(height)   -- to somebody on the deck
    return function(o)
        util.AddForceMoveBehavior(o, v(0, height / 0.375, 8 / 0.375), 0.375, 0, 0, future, o.position, 0, 0, true)
    end
end
local function climb(o) util.AddForceMoveBehavior(o, v(21.333, 0, 0), 0.375, 0, 0, future, o.position, 2, 0, true) end
local function dash(speed)
    return function(o) util.AddChargeBehavior(o, v(speed, 0, 0), 1, 0, 0, 0, 0, true) end
end
local function hurl(o)   -- 10 units in one frame
    util.AddForceMoveBehavior(o, v(80, 0, 0), 0.125, 0, 0, future, o.position, 0, 0, false)
end
local function walkUp(o) util.AddShadowMoveBehavior(o, v(-28, 9, 23), 4, 0, 0, 0) end
local function putUp(o) o.position = v(-30, 5, 23) end
local function pushAside(o) o.position = v(-30.5, o.position.y, 23) end
local function knockOut(o)   -- so late that it is over
    local start = util.GetServerMillisecondsTime() - 350
    util.AddForceMoveBehavior(o, v(-20, 0, 0), 0.3, 0, 0, start, o.position, 1, 0, true)
end
local function walkHost(o) util.AddHPMoveBehavior(o, v(-30, 0, 29), 2, false) end
local function walkHostUp(o)
    driver.wait(4)
    u.collider(o, 1, 0.5)
    util.AddHPAutoMoveBehavior(o, v(-36, 4.5, 23), 2, 0)
end
for name, case in pairs({
    ["knocked up"] = { v(-30, 0, 23), v(-30, 0, 23), knockUp(2) },
    ["knocked up twice"] = { v(-30, 0, 23), v(-30, 2, 23), knockUp(2), knockUp(2) },
    ["knocked up in a charge"] = { v(-30, 0, 21), v(-30, 1.875, 22.5), charge(4, 2), knockUp(2) },
    ["knocked out of a charge"] = { v(-37, 4, 23), v(-43, 1, 23), charge(0, 0), knockOut },
    ["charge in the air"] = { v(-30, 0, 21), v(-30, 2, 25), knockUp(2), charge(4, 2) },
    ["walk after two hops"] = { v(-30, 0, 21), v(-30, 0, 23.625), charge(4, 2), knockUp(2), walk },
    ["kept above the floor"] = { v(-30, 0, 23), v(-30, 1.5, 23), knockUp(2, 1, 1.5) },
    pushed = { v(-30, 0, 17), v(-30, 0, 29), push(12, 2, false) },
    charge = { v(-30, 0, 17), v(-30, 0, 29), charge(12, 2) },
    ["late charge"] = { v(-30, 0, 17), v(-30, 0, 29), charge(12, 2, 0.5) },
    ["eased charge"] = { v(-30, 0, 17), v(-30, 0, 29), charge(12, 2, 0, true) },
    ["sent on in a hop"] = { v(-30, 0, 21), v(-30, 0, 23), knockUp(2), sendOn(-30, 23) },
    ["host's walk in a hop"] = { v(-30, 0, 21), v(-30, 0, 23.25), knockUp(2), walkHost },
    ["host's walk up after a hop"] = { v(-44, 0.5, 23), v(-41.75, 1.625, 23), knockUp(2), walkHostUp },
    ["pulled onto the deck"] = { v(-30, 0, 15), v(-25.5, 5, 23), pullUp(4.99), sendOn(-25, 23) },
    ["pulled to the navigation mesh of the deck"] = { v(-30, 0, 15), v(-25.5, 5, 23), pullUp(4.7), sendOn(-25, 23) },
    ["put onto the deck in a hop"] = { v(-30, 0, 15), v(-30, 5, 23), knockUp(2), putUp },
    ["put onto the deck from right below"] = { v(-30, 0, 23), v(-30, 5, 23), knockUp(4.5), putUp },
    ["pushed aside in a hop"] = { v(-30, 0, 23), v(-30.5, 0, 23), knockUp(2), pushAside },
    ["eased charge up the ramp"] = { v(-44, 0.5, 23), v(-32, 5, 23), dash(12) },
    ["eased charge over the bridge"] = { v(-44, 0.5, 23), v(-20, 2.5, 23), dash(24) },
    ["hurled up the ramp"] = { v(-44, 0.5, 23), v(-34, 5, 23), hurl },
    ["kept on the ramp"] = { v(-44, 0.5, 23), v(-31.5, 5, 23), climb, walkUp },
    ["leap onto the deck"] = { v(-30, 0, 15), v(-30, 5, 23), push(8, 8, true) },
    ["hop on the deck"] = { v(-30, 5, 23), v(-30, 5, 23), knockUp(2) },
    ["charge on the deck"] = { v(-30, 5, 21), v(-30, 5, 25), charge(4, 1) },
}) do
    local unit = u.new(case[1].x, case[1].y, case[1].z)
    for move = 3, #case do
        case[move](unit)
        driver.wait(move == #case and 9 or 3)
    end
    local ok, message = pcall(u.at, unit, case[2].x, case[2].y, case[2].z, 0.01)
    assert(ok, name .. ": " .. tostring(message))
end

local dasher = GameUtil.SyncLoad("models/dasher.prefab.z3kext"):Instantiate()
util.AddECObjectComponent({}, dasher, false)
dasher.position = v(-30, 0, 17)
UtilsForLua.PlayCurveAnimation(dasher, dasher:GetComponent("ActionComponent"), "dash", "none", "hop", true, 0, 0)
driver.wait(9)
u.at(dasher, -30, 0, 25)

-- On the bridge one stays on it, and comes up there in short legs.
local walker, _, component = u.new(-30, 5, 23)
util.MoveAndTurn(component, -27, 23, 4, 90, 360)
driver.wait(8)
u.at(walker, -27, 5, 23)
walker.position = v(-44, 0.5, 23)
for x = -43, -33 do
    util.MoveAndTurn(component, x, 23, 8, 90, 360)
    driver.wait(2)
end
u.at(walker, -33, 5, 23)

local stone = GameObject.New("stone")
stone.position = v(-30, 7, 23)
util.AddECStandGroundBehavior(stone)
util.AddECStandGroundBehavior(stone)
driver.wait()
u.at(stone, -30, 5, 23)
assert(driver.objects("ECStandGround") == 1)

-- Who carries a piece of dynamic terrain may sink below the floor.
unit = u.new(0, 0, 0)
local ladder = GameObject.New("ladder")
ladder.parent = unit
ladder:AddComponent("DynamicTerrainComponent")
util.AddForceMoveBehavior(unit, v(0, -8, 0), 1, 0, 0, future, zero, 0, 0, true)
driver.wait()
u.at(unit, 0, -1, 0)

-- The wall stops a forced move, however fast, which hops on there until its time is up; unless it may cross.
for _, speed in ipairs({ 16, 200 }) do
    unit = u.new(0, 0, 0)
    util.AddForceMoveBehavior(unit, v(speed, 0, 0), 1, 2, 0, future, v(15, 0, 0), 0, 0, false, note("force"))
    driver.wait(7)
    heard("")
    assert(atWall(unit) and unit.position.y > 0.1)
    driver.wait()
    heard("force:1")
    assert(atWall(unit))
end
util.AddForceMoveBehavior(unit, v(16, 0, 0), 1, 0, 0, 0, v(15, 0, 0), 0, 0, true)
u.at(unit, 31, 3, 0)   -- lifted by the top of the wall

-- And a charge, also while it catches up, and when it is aimed at what lies behind.
for _, passed in ipairs({ 0, 1 }) do
    unit = u.new(15, 0, 0)
    util.AddChargeBehavior(unit, v(40, 0, 0), 1, 0, passed, 0, 0, false, note("charge"))
    driver.wait(9)
    heard("charge:1")
    assert(atWall(unit))
end
unit = u.new(15, 0, 0)
util.AddChargeBehavior(unit, v(0, 0, 1), 1, 0, 0, 0, 0, false)
util.ChangeChargeTargetPos(unit, v(40, 0, 0))
driver.wait(4)
u.at(unit, 17.1, 0, 0, 0.2)

-- The host slides along the wall, and finds its way out of it.
local host = u.new(19, 0, 0, true)
local collider = u.collider(host, 1, 0.5)
for _ = 1, 8 do
    local at = host.position
    collider:HostHeroTryMoveToInQ7(v(at.x + 0.5, 0, at.z + 0.5), false, true)
end
assert(atWall(host) and math.abs(host.position.z - 4) < 0.2)
host.position, host.forward = v(20.1, 0, 0), v(-1, 0, 0)
util.MoveToNearestValidPos(host, 1)
u.at(host, 20.1, 0, 0)
collider:HostHeroTryMoveToInQ7(v(20.2, 0, 0), false, true)
u.at(host, 19.1, 0, 0)

-- A point move whose last step would end in the wall ends on its destination.
host.position = v(18.5, 0, 0)
util.AddHPMoveBehavior(host, v(19, 0, 0), 10, false)
driver.wait()
u.at(host, 19, 0, 0)
u.logged()
