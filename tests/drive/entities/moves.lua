-- Each behaviour's way, frame by frame, in an empty world.
local u = require("units")
local util, v, note, heard, dt = GameUtil, u.v, u.note, u.heard, u.dt
local zero = v(0, 0, 0)

-- `way(t)` returns the position after t seconds, and the yaw where that matters.
local function follows(object, frames, way, from)
    for frame = 1, frames do
        heard("")
        driver.wait()
        local x, y, z, yaw = way((from or 0) + frame * dt)
        u.at(object, x, y, z)
        if yaw then u.faces(object, yaw) end
    end
end
local function ends(object, ...)
    heard("")
    driver.wait()
    heard("end:1")
    u.at(object, ...)
end
local finish = note("end")

-- Walk and glide keep their height until they arrive, also when rounding leaves a hair of the way.
for _, x in ipairs({ 4.5, 5.00005 }) do
    local unit = u.new(0, 0, 0)
    util.AddMoveBehavior(unit, v(x, 5, 0), v(9, 9, 9), 0, 8, 0, 0, finish)
    follows(unit, 4, function(t) return 8 * t, 0, 0, 90 end)
    ends(unit, x, 5, 0)
end
local unit = u.new(0, 2, 0)
util.AddFlyMoveBehavior(unit, v(-3, 5, 0), 8, finish)
follows(unit, 2, function(t) return -8 * t, 2, 0, -90 end)
ends(unit, -3, 5, 0)

unit = u.new(0, 0, 0)
util.AddClimbBehavior(unit, v(3, 4, 0), 10, finish)
follows(unit, 3, function(t) return 6 * t, 8 * t, 0, 0 end)
ends(unit, 3, 4, 0)

local component
unit, _, component = u.new(0, 0, 0)
util.MoveAndTurn(component, 0, 20, 3, 90, 180)
follows(unit, 6, function(t) return 0, 0, 3 * t, math.min(180 * t, 90) end)
util.AddShadowMoveBehavior(unit, v(41, 100, 0), 1, 0, 0, 0, finish)
ends(unit, 41, 0, 0)
util.AddTurnBehavior(unit, v(0, 5, 0), 90, finish)
ends(unit, 41, 0, 0)
u.faces(unit, 90)
u.near(util.RotateTowards(v(2, 0, 0), v(0, 0, 1), 0.5), math.cos(0.5), 0, math.sin(0.5))
u.near(util.RotateTowards(v(1, 0, 0), v(0, 0, 3), 10), 0, 0, 1)

-- The host's point move overshoots, never turns, and posts at most every 0.1 s.
local host = u.new(0, 0, 0, true)
host.forward = v(-1, 1, 0)
util.AddHPMoveBehavior(host, v(2.3, 0, 0), 8, false, finish)
follows(host, 2, function(t) return 8 * t, 0, 0 end)
ends(host, 3, 0, 0)
driver.wait()
assert(#u.posts == 3 and u.posts[3][1] == 3 and math.abs(u.posts[3][4] + 90) < 1e-3)
driver.step(0.0625)
util.AddHPMoveBehavior(host, v(7, 0, 0), 16, false)
driver.wait(6)
assert(#u.posts == 5 and u.posts[4][1] == 4 and u.posts[5][1] == 6, "the last one falls into the gap")
driver.step(dt)

-- A quarter circle against the clock; standing still, then twice as fast.
host.position = v(10, 0, 0)
local function arc(angle, step) return 10 * math.cos(angle), 0, 10 * math.sin(angle), step and -math.deg(angle - step / 2) end
util.AddHPArcMoveBehavior(host, v(0, 0, 10), zero, 5, finish)
follows(host, 8, function(t) return arc(0.5 * t, 0.5 * dt) end)
util.ChangeHPArcMoveSpeed(host, 0)
follows(host, 3, function() return arc(0.5) end)
util.ChangeHPArcMoveSpeed(host, 10)
follows(host, 8, function(t) return arc(0.5 + t, dt) end)
ends(host, arc(1.5))
util.AddHPArcMoveBehavior(host, zero, host.position, 5, finish)
ends(host, arc(1.5))
assert(#u.posts == 5)

-- A forced move that the server started half a second ago.
local function hop(height, share) return 4 * height * share * (1 - share) end
unit = u.new(9, 9, 9)
util.AddForceMoveBehavior(unit, v(4, 1, 0), 1, -2, 45, util.GetServerMillisecondsTime() - 500, v(1, 0, 1), 0, 0, false, finish)
u.at(unit, 3, 2.5, 1)
follows(unit, 3, function(t) return 1 + 4 * t, t + hop(2, t), 1, 45 end, 0.5)
ends(unit, 5, 1, 1)
util.AddForceMoveBehavior(unit, v(4, 0, 0), 1, 2, 0, util.GetServerMillisecondsTime() + 500, zero, 0, 0, false, finish)
follows(unit, 4, function(t) return 4 * t, hop(2, t), 0 end)
util.StopForceMove(unit, v(2, 50, 2))
follows(unit, 3, function(t) return 2, hop(2, t), 4 * (t - 0.5) end, 0.5)
ends(unit, 2, 0, 2)
util.AddForceMoveBehavior(unit, v(4, 0, 0), 1, 2, 0, 0, zero, 0, 0, false, finish)
u.at(unit, 4, 0, 0)
ends(unit, 4, 0, 0)

-- Charges of a second that catch up a quarter of it.
local r = 8 / math.pi
for _, case in ipairs({
    { speed = v(3, 0, 4), height = 2, way = function(t) return 3 * t, 5 + hop(2, t), 4 * t, 0 end },
    { speed = v(3, 1, 4), height = -1, way = function(t) return 3 * t, 5 + t - 4 * t * t, 4 * t, 0 end },
    { speed = v(3, 0, 4), height = 2, eased = true, turn = 90,
      way = function(t) return 3 * t * (2 - t), 5 + hop(2, t), 4 * t * (2 - t), 0 end },
    { speed = v(0, 0, 4), height = 0, turn = 90,
      way = function(t) return r - r * math.cos(t * math.pi / 2), 5, r * math.sin(t * math.pi / 2), 90 * t end },
    { speed = v(0, 0, 4), height = 0, turn = -90,
      way = function(t) return r * math.cos(t * math.pi / 2) - r, 5, r * math.sin(t * math.pi / 2), -90 * t end },
}) do
    unit = u.new(0, 5, 0)
    util.AddChargeBehavior(unit, case.speed, 1.001, case.height, 0.25, 0, case.turn or 0, case.eased, finish)
    for frame = 3, 8 do
        driver.wait()
        local x, y, z, yaw = case.way(frame * dt)
        u.at(unit, x, y, z, 0.01)
        u.faces(unit, yaw)
    end
    heard("")
    driver.wait()
    heard("end:1")
end

-- Paused, re-based and re-aimed.
unit = u.new(0, 0, 0)
assert(util.ChangeChargeTargetPos(unit, zero) == 1)
util.AddChargeBehavior(unit, v(8, 0, 0), 1, 0, 0, 0, 0, false, finish)
driver.wait()
util.PauseForceMove(unit, true)
follows(unit, 20, function() return 1, 0, 0 end)
util.PauseForceMove(unit, false)
util.ResetForceMoveData(unit, v(0, 0, 8), 0, 0.75)
follows(unit, 2, function(t) return 1, 0, 8 * t end)
assert(util.ChangeChargeTargetPos(unit, v(5, 0, 2)) == 0)
follows(unit, 4, function(t) return 1 + 8 * t, 0, 2 end)
ends(unit, 5, 0, 2)

-- One without time ends, also in the slot of a paused one.
util.AddChargeBehavior(unit, v(8, 0, 0), 1, 0, 0, 0, 0, false)
util.PauseForceMove(unit, true)
util.AddChargeBehavior(unit, v(8, 0, 0), 0, 0, 0, 0, 0, false, finish)
ends(unit, 5, 0, 2)
u.logged()
