-- Whether a target stands in a rectangle, circle or fan, and the outlines of those.
local u, fuzz = require("units"), require("fuzz")
local v, zero, south, east = u.v, u.v(0, 0, 0), u.v(0, 0, -1), u.v(1, 0, 0)
local rect, circle, fan = 1, 2, 3
local sin, cos = math.sin(0.7), math.cos(0.7)

-- From the origin: facing, target x and z, turn, offset x and z, a, b, shape, the target's radius.
for i, case in ipairs({
    { true, south, 0, -3, 0, 0, 0, 2, 5, rect, 0 }, { false, south, 0, 3, 0, 0, 0, 2, 5, rect, 0 },
    { false, south, 1.5, -3, 0, 0, 0, 2, 5, rect, 0 }, { true, south, 1, -3, 0, 0, 0, 2, 5, rect, 0 },
    { true, south, 0, -5, 0, 0, 0, 2, 5, rect, 0 }, { false, south, 9, 9, 0, 0, 0, 0, 0, rect, 0 },
    { false, south, 1.5, -2.5, 0, 0, 0, 2, 5, rect, 1 }, { true, south, 1.5, -5.5, 0, 0, 0, 2, 5, rect, 1 },
    { true, south, 3, 4, 0, 0, 0, 5, 0, circle, 0 }, { false, south, 3, 4.1, 0, 0, 0, 5, 0, circle, 0 },
    { true, south, 0, 6, 0, 0, 0, 5, 0, circle, 1 }, { true, east, 2, 0, 0, 0, 2, 0.1, 0, circle, 0 },
    { true, east, 0, -2, 0, 2, 0, 0.1, 0, circle, 0 }, { true, east, 0, -2, 90, 0, 2, 0.1, 0, circle, 0 },
    { true, south, sin, -cos, 0, 0, 0, 2, 90, fan, 0 }, { true, south, -sin, -cos, 0, 0, 0, 2, 90, fan, 0 },
    { false, south, 0, 1, 0, 0, 0, 2, 90, fan, 0 }, { true, south, -1, -1, 0, 0, 0, 2, 90, fan, 0 },
    { true, east, 0, 0, 0, 0, 0, 2, 10, fan, 0 }, { true, south, 0, 0.5, 0, 0, 0, 0, 90, fan, 1 },
    { true, v(0, 1, -1), -1, -1, 0, 0, 0, 2, 2, fan, 0 },   -- looking up counts as a turn
    { false, south, 0, 0, 0, 0, 0, 5, 5, 4, 0 }, { false, south, 0 / 0, 0, 0, 0, 0, 5, 360, fan, 0 },
}) do
    assert(GameUtil.PointInRange(zero, case[2], v(case[3], 7, case[4]), unpack(case, 5)) == case[1], "case " .. i)
end

-- At random, against how far the target is from a hit in the range's own axes; below 0 is one.
local function between(a, b) return a + (b - a) * fuzz.random(100000) / 100000 end
local function length(x, z) return math.sqrt(x * x + z * z) end
local gaps = {
    function(x, z, a, b, r)
        local outside = math.max(math.abs(x) - a / 2, math.abs(z - b / 2) - b / 2)
        return r == 0 and outside or math.min(outside, length(math.abs(x) - a / 2, math.abs(z - b / 2) - b / 2) - r)
    end,
    function(x, z, a, _, r) return length(x, z) - a - r end,
    function(x, z, a, b, r)
        local distance, beyond = length(x, z), math.abs(math.atan2(x, z)) - math.rad(b / 2)
        if beyond <= 0 then return math.max(distance - a, distance * beyond) - r end
        local along = math.max(0, math.min(a, distance * math.cos(beyond)))
        return length(distance * math.cos(beyond) - along, distance * math.sin(beyond)) - r
    end,
}
local hits, rounds = 0, fuzz.rounds(6000)
for _ = 1, rounds do
    local caster, yaw, turn = v(between(-9, 9), 1, between(-9, 9)), between(0, 7), between(-400, 400)
    local x, z, offsetX, offsetZ, shape = between(-5, 5), between(-5, 5), between(-3, 3), between(-3, 3), fuzz.random(3)
    local a, b, r = between(1, 6), shape == fan and between(5, 355) or between(1, 6), (fuzz.random(3) - 1) * 0.8
    local s, c = math.sin(yaw + math.rad(turn)), math.cos(yaw + math.rad(turn))
    local target = v(caster.x + (x + offsetX) * c + (z + offsetZ) * s, 0, caster.z - (x + offsetX) * s + (z + offsetZ) * c)
    local gap, facing = gaps[shape](x, z, a, b, r), v(3 * math.sin(yaw), 0, 3 * math.cos(yaw))
    local hit = GameUtil.PointInRange(caster, facing, target, turn, offsetX, offsetZ, a, b, shape, r)
    assert(math.abs(gap) < 0.02 or hit == (gap < 0), ("shape %d, gap %g"):format(shape, gap))
    hits = hits + (hit and 1 or 0)
end
assert(hits > rounds / 10 and hits < rounds / 2)
u.raises("PointInRange: param 2 must be vector3", GameUtil.PointInRange, zero, 1)
u.raises("PointInRange: param 10 must be float", GameUtil.PointInRange, zero, zero, zero, 0, 0, 0, 0, 0, 1)

local R, north = RangeHelper, v(0, 0, 1)
assert(R.PointInTriangleUpXZ(zero, north, east, v(0.2, 0, 0)) and not R.PointInTriangleUpXZ(zero, east, north, v(0.2, 0, 0.2)))
assert(R.DPointClassifyXZ(zero, north, east, 0.1) == 2 and R.DPointClassifyXZ(zero, east, north, 0.1) == 1)
assert(R.GetRotateDirXZ(north, east) == 1 and R.Multiply(zero, east, north) == 1)
u.near(R.GetDirFromAngle(R.GetDirectionAngleY_F(v(0.6, 0, 0.8))), 0.6, 0, 0.8)
local matrix = RMATRIX.RMATRIX()
matrix:MakeRotationY(math.pi / 2)
matrix._42, matrix._44 = 1, 2
u.near(R.FLT3TransformMat(v(2, 3, 4), matrix), 2, 2, -1)

-- Outlines; a test with two transforms needs both.
local range, target = GameObject.New("range"), GameObject.New("target")
local function outline(object, count, index, ...)
    local points = object:GetComponent("LineRenderer").positions
    assert(#points == count)
    u.near(points[index], ...)
end
assert(R.CircleInCircle(zero, east, v(0, 1, 2), 0, 3, east, 0.5, range.transform) and not range:GetComponent("LineRenderer"))
R.CircleInCircle(zero, east, v(0, 1, 2), 0, 3, east, 0.5, range.transform, target.transform)
outline(range, 101, 26, 5, 1, 0)
outline(target, 101, 1, 1, 0, 0.5)
assert(not R.PointInFan(zero, north, zero, 0, 2, 180, south, range.transform))
outline(range, 100, 2, -2, 0, 0, 0.01)
assert(R.PointInRect(zero, south, zero, 0, 2, 5, south, range.transform))
outline(range, 5, 2, 1, 0, -5)
R.DrawRectangle2D(range.transform, 1, 2, 4)
outline(range, 5, 3, 3, -2, 0)

local near, far = u.collider((u.new(0, 0, 0)), 1, 9), u.collider((u.new(3, 0, 0)), 2, 1)
assert(GameUtil.QueryCollideWithTargetInRange(near, far, 2) and not GameUtil.QueryCollideWithTargetInRange(near, far, 1.9))
assert(not pcall(GameUtil.QueryCollideWithTargetInRange, near, range, 2))
assert(select("#", GameUtil.SelectorGizmosDebug({ zero }, range)) == 0)
u.raises("SetSelectorGizmos: param 2 must be usredata", GameUtil.SelectorGizmosDebug, {}, 1)
GameUtil.UnbindUserData(range)
u.raises("Lua traceback:", GameUtil.SelectorGizmosDebug, {}, range)
