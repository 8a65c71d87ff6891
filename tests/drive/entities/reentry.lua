-- Callbacks do anything to any entity. No finish function runs twice, moves exclude each other, and nothing is kept.
local u, fuzz = require("units"), require("fuzz")
local util, v, Type = GameUtil, u.v, u.Type

local objects, held, budget = {}, setmetatable({}, { __mode = "k" }), 0
local function p() return v(fuzz.random(3), 0, fuzz.random(3)) end
local act

local function callback()
    local called = false
    local function finish()
        assert(not called, "called twice")
        called = true
        act()
    end
    held[finish] = true
    return finish
end

local actions = {
    function(o) util.AddMoveBehavior(o, p(), p(), 0, 8, 0, 0, callback()) end,
    function(o) util.AddShadowMoveBehavior(o, p(), 8, 0, 0, 0, callback()) end,
    function(o) util.AddHPMoveBehavior(o, p(), 8, false, callback()) end,
    function(o) util.AddClimbBehavior(o, p(), 8, callback()) end,
    function(o) util.AddChargeBehavior(o, p(), 0.25, 0, 0, 0, 0, false, callback()) end,
    function(o) util.AddForceMoveBehavior(o, p(), 0.25, 0, 0, 1e15, p(), 0, 0, true, callback()) end,
    function(o) util.AddFlyMoveBehavior(o, p(), 8, callback()) end,
    function(o) util.AddHPArcMoveBehavior(o, p(), p(), 8, callback()) end,
    function(o) util.AddTurnBehavior(o, p(), 360, callback()) end,
    function(o) util.RemoveBehavior(o, fuzz.random(12) - 1) end,
    function(o) util.AddTimer(o, 0, true, callback()) end,
    function(o) util.AddECObjectComponent({}, o, fuzz.random(2) == 1) end,
    function(o) o:AddComponent("LinearMotor"):Fly(p(), p(), 8, 1, 0.2, callback()) end,
    function(o) if fuzz.random(3) == 1 then o:DestroyImmediate() end end,
}

function act()
    for _ = 1, 2 do
        if budget == 0 then return end
        budget = budget - 1
        local index = fuzz.random(2)
        if not objects[index] or objects[index].isnil then objects[index] = u.new(0, 0, 0) end
        actions[fuzz.random(#actions)](objects[index])
    end
end
SendPlayerMove = act

for round = 1, fuzz.rounds(1000) do
    budget = 20
    act()
    driver.wait()
    u.logged()
    for _, object in pairs(objects) do
        local moves = 0
        for _, name in ipairs({ "Move", "ShadowMove", "HPMove", "Climb", "Charge", "ForceMove" }) do
            if not object.isnil and util.CheckExistBehaviorTypeOf(object, Type[name]) then moves = moves + 1 end
        end
        assert(moves <= 1, "round " .. round)
    end
end

for _, object in pairs(objects) do
    if not object.isnil then object:DestroyImmediate() end
end
driver.wait()
collectgarbage()
assert(next(held) == nil)
