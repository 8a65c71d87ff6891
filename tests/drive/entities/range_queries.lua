-- Range queries agree with a look at all units, in content and in order.
local u, fuzz = require("units"), require("fuzz")
local util, v, grid = GameUtil, u.v, DetourProximityGridMgr.Instance

local all = {}
for i = 1, 300 do
    local unit = { x = fuzz.random(800) / 8 - 50.01, z = fuzz.random(800) / 8 - 50.01, y = fuzz.random(5),
                   radius = fuzz.random(40) / 10, camp = fuzz.random(3) - 1, id = u.id(i), index = i }
    unit.collider = u.collider(u.new(unit.x, unit.y, unit.z), i, unit.radius, unit.camp)
    unit.collider.cannotBeSelectByAttack = i % 3 == 0
    all[i] = unit
end
driver.wait()

local function distance(a, b) return math.sqrt((a.x - b.x) ^ 2 + (a.z - b.z) ^ 2) end
-- When the spiral around the finder first meets the unit, along one axis.
local function spiral(finder, range, unit, axis)
    local function cell(x) return math.floor(x / 6) end
    local middle = math.floor((cell(finder[axis] - range) + cell(finder[axis] + range)) / 2)
    local offset = math.max(cell(unit[axis] - unit.radius), math.min(cell(unit[axis] + unit.radius), middle)) - middle
    return offset > 0 and 2 * offset - 1 or -2 * offset
end
local function look(finder, range, most, passes)
    local found = {}
    for _, unit in ipairs(all) do
        if unit ~= finder and distance(unit, finder) <= range + unit.radius and passes(unit) then
            unit.rank = (spiral(finder, range, unit, "x") * 1000 + spiral(finder, range, unit, "z")) * 1000 + unit.index
            found[#found + 1] = unit
        end
    end
    table.sort(found, function(a, b) return a.rank < b.rank end)
    return { unpack(found, 1, math.min(#found, most)) }
end
local function isNearest(id, finder, found)
    table.sort(found, function(a, b) return distance(a, finder) < distance(b, finder) end)
    for _, unit in ipairs(found) do
        if unit.id == id then return distance(unit, finder) - distance(found[1], finder) < 1e-4 end
    end
    return id == "" and #found == 0
end

local total = 0
for round = 1, 120 do
    local finder = all[fuzz.random(#all)]
    local range = ({ 0.503, 4.003, 10.003, 33.003, 200.003 })[round % 5 + 1]   -- the last has more cells than the grid items
    local function anybody() return true end
    local function enemy(unit) return unit.camp ~= 0 and unit.camp ~= finder.camp end
    for flag, passes in pairs({ [0] = anybody, function(unit) return unit.camp == finder.camp end, enemy }) do
        local most = round % 2 == 0 and 999 or 3
        local ids, found = grid:QueryNeighborsWithCampConsiderFlag(finder.collider, range, flag, most), look(finder, range, most, passes)
        assert(#ids == #found, round)
        for i, unit in ipairs(found) do assert(ids[i] == unit.id, round) end
        total = total + #ids
    end
    assert(isNearest(grid:QueryNearestNeighborInRange(finder.collider, range), finder, look(finder, range, 10, anybody)))
    assert(isNearest(grid:QueryNearestEnemyInRange(finder.collider, range, 2), finder, look(finder, range, 66, enemy)))
    assert(isNearest(grid:QueryNearestEnemyInRangeWithHeightLimit(finder.collider, range, 1, 1), finder, look(finder, range, 66,
        function(unit) return enemy(unit) and unit.index % 3 ~= 0 and math.abs(unit.y - finder.y) <= 1 end)))
end
assert(total > 1000)

-- A long wall is found at its far end, but only after the next rebuild, which takes two frames of 1/60 s.
local seeker = u.new(500, 0, 500)
local finder = u.collider(seeker, 1000, 1)
local wall = u.new(520, 0, 502)
local shape = u.collider(wall, 1001, 0)
shape.shapeType, shape.length, shape.width, wall.forward = 1, 40, 2, v(1, 0, 0)
driver.step(1 / 60)
driver.wait()
assert(grid:QueryNearestNeighborInRange(finder, 1.5) == "")
driver.wait()
assert(grid:QueryNearestNeighborInRange(finder, 1.5) == u.id(1001))
assert(grid:QueryNearestNeighborInRange(finder, 0.9) == "")
shape.length, shape.width = 1e9, 1e9
driver.wait(2)
assert(grid:QueryNearestNeighborInRange(finder, 0.9) == u.id(1001) and grid:QueryNearestNeighborInRange(finder, 0) == "")
wall:DestroyImmediate()
assert(#grid:QueryNeighborsWithCampConsiderFlag(finder, 1 / 0, 0, 999) == #all)
u.raises("Lua traceback:", grid.QueryNearestNeighborInRange, grid, nil, 5)
