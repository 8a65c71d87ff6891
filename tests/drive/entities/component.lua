-- The entity component keeps its table up to date, calls its members, and takes all it holds with it.
local u = require("units")
local util, v, note, heard = GameUtil, u.v, u.note, u.heard

-- The host writes in every frame, before "LateTickGame"; others every 0.03 s, and their distance every 0.5 s.
local host, hostTable = u.new(3, 9, 0, true)
local other, otherTable = u.new(0, 1, 4)
other.forward = v(1, 0, 0)
driver.step(0.02)
driver.wait()
assert(otherTable.m_DistToHost == 5 and otherTable.m_CPos_Y == 1 and otherTable.m_CFor_X > 0.999)
host.position, other.position = v(0, 0, 0), v(0, 1, 7)
function LateTickGame() note("late")(hostTable.m_CPos_X, otherTable.m_CPos_Z) end
driver.wait(2)
heard("late:0:4 late:0:7")
function LateTickGame() end
assert(otherTable.m_DistToHost == 5 and hostTable.m_DistToHost == nil)
driver.wait(25)
assert(otherTable.m_DistToHost == 7)
other.position = v(0, 0, 2)
util.CalcDistToHost(other)
assert(otherTable.m_DistToHost == 2 and select(3, util.RawGetPosition(other)) == 2 and util.RawGetForward(other) > 0.99)
driver.step(u.dt)

-- Members may come from a class; a missing one is logged.
setmetatable(otherTable, { __index = {
    OnClick = function(self) note("click")(self == otherTable) end,
    OnChangeRegion = function(_, id) note("region")(id) end,
} })
other:SendMessage("OnClick")
heard("click:true")
other:SendMessage("OnPress", true)
u.logged("OnPress")

util.AddRegion(other, 7, -1, 0, 1, 3)
driver.wait(2)
other.position = v(0, 0, 5)
driver.wait(2)
heard("region:7 region:-1")
util.ClearRegions(other)
other.position = v(0, 0, 2)
driver.wait()
heard("")

util.RemoveTimer(other, 1)
util.AddTimer(other, 0.25, true, note("once"))
local again = util.AddTimer(other, 0.25, false, note("again"), 5)
driver.wait(3)
util.ResetTimer(other, again)
driver.wait()
heard("once:nil again:5")
util.RemoveTimer(other, again)
driver.wait(3)
heard("")
u.raises("AddTimer, cb is wrong", util.AddTimer, other, 1, true)
u.raises("barehas no ECObjectComponent", util.AddTimer, GameObject.New("bare"), 1, true, print)
u.raises("objptr 0", util.AddTimer, nil, 1, true, print)
u.raises("Lua traceback:", util.ClearRegions, GameObject.New("bare"))

-- Whatever way an entity ends, its table and functions are released uncalled, and its followers are destroyed.
local held = setmetatable({}, { __mode = "k" })
local function watched(value)
    held[value] = true
    return value
end
local ends = {
    destroyed = function(object) object:Destroy() end,
    ["bound anew"] = function(object) util.AddECObjectComponent({}, object) end,
    ["by its own timer"] = function(object) util.AddTimer(object, 0, true, function() object:DestroyImmediate() end) end,
}
for name, finish in pairs(ends) do
    local object, follower, lost = GameObject.New(name), GameObject.New("follower"), GameObject.New("lost")
    object.forward, object.localScale = v(1, 0, 0), v(2, 2, 2)
    util.AddECObjectComponent(watched({}), object)
    util.AddClimbBehavior(object, v(0, 100, 0), 8, watched(note("climb")))
    util.AddTurnBehavior(object, v(0, 0, 1), 1e-3, watched(note("turn")))
    util.AddTimer(object, 100, true, watched(note("timer")), watched({}))
    util.SetECObjectFollowObj(object, lost, v(0, 0, 0))
    util.SetECObjectFollowObj(object, follower, v(0, 0, 1))
    lost:DestroyImmediate()
    driver.wait()
    u.at(follower, 2, 1, 0)
    finish(object)
    driver.wait()
    assert(follower.isnil, name)
end

-- Also one that was never active.
local hidden, follower = GameObject.New("hidden"), GameObject.New("follower")
hidden:SetActive(false)
util.AddECObjectComponent(watched({}), hidden)
util.SetECObjectFollowObj(hidden, follower, v(0, 0, 1))
hidden:Destroy()
driver.wait(2)
assert(follower.isnil)
u.raises("Lua traceback:", util.AddECObjectComponent, watched({}), nil)
collectgarbage()
assert(next(held) == nil)
heard("")

-- A reused object's new entity is the one that moves.
local reborn = {}
assert(util.AddECObjectComponent(reborn, other) == other:GetComponent("ECObjectComponent"))
util.AddClimbBehavior(other, v(0, 9, 2), 8)
driver.wait()
assert(reborn.m_CPos_Y == 1 and reborn.m_DistToHost == 2 and otherTable.m_CPos_Y == 0)

-- Also when the script has just destroyed the old component, which lives until the end of the frame.
other:GetComponent("ECObjectComponent"):Destroy()
util.AddECObjectComponent(reborn, other)
util.AddClimbBehavior(other, v(0, 9, 2), 8)
driver.wait(2)
assert(reborn.m_CPos_Y == 3)

-- An entity need not be a table.
util.AddECObjectComponent(5, other)
driver.wait()
u.logged()
