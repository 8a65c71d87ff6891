-- Which behaviours exclude each other, and what finish functions may do. They get 0 for Cancel and 1 for Success.
local u = require("units")
local util, v, note, heard, Type = GameUtil, u.v, u.note, u.heard, u.Type

local function move(object, x, finish) util.AddMoveBehavior(object, v(x, 0, 0), v(0, 0, 0), 0, 8, 0, 0, finish) end
local function active(object)
    local types = {}
    for type = -1, 42 do types[#types + 1] = util.CheckExistBehaviorTypeOf(object, type) and type or nil end
    return table.concat(types, " ")
end

local unit = u.new(0, 0, 0)
util.AddFlyMoveBehavior(unit, v(50, 0, 0), 0, note("fly"))
util.AddHPArcMoveBehavior(unit, v(1, 0, 1), v(1, 0, 0), 0, note("arc"))
util.AddTurnBehavior(unit, v(1, 0, 0), 1, note("turn"))
move(unit, 50, note("first"))
move(unit, 50, note("move"))
util.AddHPMoveBehavior(unit, v(50, 0, 0), 1, false, note("point"))
util.AddShadowMoveBehavior(unit, v(5, 0, 0), 1, 0, 0, 0, note("shadow"))
util.AddClimbBehavior(unit, v(50, 0, 0), 1, note("climb"))
util.AddChargeBehavior(unit, v(1, 0, 0), 9, 0, 0, 0, 0, false, note("charge"))
heard("first:0 move:0 point:0 shadow:0 climb:0")
util.AddForceMoveBehavior(unit, v(1, 0, 0), 9, 0, 0, 1e15, v(0, 0, 0), 0, 0, true, note("force"))
heard("turn:0 charge:0")
assert(active(unit) == "6 8 11")
for type = 42, -1, -1 do util.RemoveBehavior(unit, type) end
heard("force:0 fly:0 arc:0")

-- Ticked in the order of adding, which a replacement keeps.
unit = u.new(0, 0, 0)
util.AddTurnBehavior(unit, v(1, 0, 0), 1, note("old"))
move(unit, 1, note("move"))
util.AddTurnBehavior(unit, v(1, 0, 0), 0, note("turn"))
driver.wait(2)
heard("old:0 turn:1 move:1")

-- The next leg starts in the finish function, and moves from the next frame on.
unit = u.new(0, 0, 0)
move(unit, 1, function(state)
    note("leg")(state, active(unit))
    move(unit, 3, note("next"))
end)
driver.wait()
heard("leg:1:0")
u.at(unit, 1, 0, 0)
driver.wait(3)
heard("next:1")
u.at(unit, 3, 0, 0)
assert(active(unit) == "")

-- It removes what was ticked before it and displaces itself: nobody is skipped or ticked twice.
unit = u.new(0, 0, 0)
util.AddFlyMoveBehavior(unit, v(50, 0, 0), 0, note("fly"))
move(unit, 1, function()
    util.RemoveBehavior(unit, Type.FlyMove)
    util.AddClimbBehavior(unit, v(1, 9, 0), 8)
end)
util.AddTurnBehavior(unit, v(1, 0, 0), 80)
driver.wait()
heard("fly:0")
u.at(unit, 1, 1, 0)
u.faces(unit, 10)

-- Moves that end at once and start each other don't hold up the frame.
local rounds, ping = 0
local function pong() util.AddClimbBehavior(unit, unit.position, 1, ping) end
function ping()
    rounds = rounds + 1
    move(unit, 1, pong)
end
unit = u.new(1, 0, 0)
ping()
driver.wait(3)
assert(rounds == 4, rounds)
unit:DestroyImmediate()

-- A cancelled function adds a move: of the same type it is dropped for the outer one, of another type cancelled.
unit = u.new(0, 0, 0)
move(unit, 9, function() move(unit, -9, note("inner")) end)
move(unit, 9, function() util.AddClimbBehavior(unit, v(0, 9, 0), 1, note("climb")) end)
move(unit, 1, note("outer"))
driver.wait(2)
heard("climb:0 outer:1")

-- The turn that a forced move ends starts another move, which wins.
util.AddTurnBehavior(unit, v(0, 0, 1), 1, function() move(unit, 2, note("move")) end)
util.AddForceMoveBehavior(unit, v(1, 0, 0), 9, 0, 0, 1e15, v(7, 7, 7), 0, 0, true, note("force"))
driver.wait()
heard("force:0 move:1")
u.at(unit, 2, 0, 0)

-- The entity is destroyed inside a function, at each place where one is called.
for _, provoke in ipairs({
    function() driver.wait() end,
    function(object) move(object, 5, note("never")) end,
    function(object) util.AddForceMoveBehavior(object, v(1, 0, 0), 9, 0, 0, 0, v(0, 0, 0), 0, 0, false, note("never")) end,
    function(object) util.RemoveBehavior(object, Type.Move) end,
}) do
    local object, _, component = u.new(0, 0, 0)
    local function destroy() object:DestroyImmediate() end
    move(object, 1, destroy)
    util.AddTurnBehavior(object, v(0, 0, 1), 1, destroy)
    provoke(object)
    driver.wait()
    assert(component.isnil)
end
heard("")
u.logged()

-- A failing function doesn't stop the others.
unit = u.new(0, 0, 0)
move(unit, 1, function() error("a finish function failed") end)
util.AddTurnBehavior(unit, v(1, 0, 0), 0, note("turn"))
driver.wait()
heard("turn:1")
u.logged("a finish function failed")

local p, bare = v(0, 0, 0), GameObject.New("bare")
u.raises("AddMoveBehavior: param 8 must be function", util.AddMoveBehavior, unit, p, p, 0, 1, 0, 0, nil)
u.raises("AddMoveBehavior: param 6 must be double", util.AddMoveBehavior, unit, p, p, 0, 1, {}, 0)
u.raises("AddHPMoveBehavior: param 4 must be bool", util.AddHPMoveBehavior, unit, p, 1, 0)
u.raises("AddChargeBehavior: param 9 must be function", util.AddChargeBehavior, bare, 1, 1, 0, 0, 0, 0, false, 1)
u.raises("Lua traceback:", util.AddChargeBehavior, bare, 1)
u.raises("AddChargeBehavior: param 2 must be vector3", util.AddChargeBehavior, unit, 1)
assert(active(unit) == "")
