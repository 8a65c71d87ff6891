-- Whatever numbers scripts pass, a call raises or not, frames go on, and every unit stays somewhere.
local u, fuzz = require("units"), require("fuzz")
require("field")
local util = GameUtil

local numbers = { 0, 0, 1, 1, 0.3, 5, 19, -1, -20, 1e-7, 1e-30, 1e9, -1e9, 1e19, 1e30, 3e38, -3e38, 1 / 0, 0 / 0 }
local function n() return numbers[fuzz.random(#numbers)] end
local function p() return u.v(n(), n(), n()) end
local function flag() return fuzz.random(2) == 1 end
local grid = DetourProximityGridMgr.Instance

local calls = {
    function(o) util.AddMoveBehavior(o, p(), p(), n(), n(), n(), n()) end,
    function(o) util.AddShadowMoveBehavior(o, p(), n(), n(), n(), n()) end,
    function(o) util.AddFlyMoveBehavior(o, p(), n()) end,
    function(o) util.AddTurnBehavior(o, p(), n()) end,
    function(o) util.AddClimbBehavior(o, p(), n()) end,
    function(o) util.AddHPMoveBehavior(o, p(), n(), flag()) end,
    function(o) util.AddHPArcMoveBehavior(o, p(), p(), n()) end,
    function(o) util.ChangeHPArcMoveSpeed(o, n()) end,
    function(o) util.AddForceMoveBehavior(o, p(), n(), n(), n(), n(), p(), fuzz.random(4) - 1, n(), flag()) end,
    function(o) util.StopForceMove(o, p()) end,
    function(o) util.AddChargeBehavior(o, p(), n(), n(), n(), n(), n(), flag()) end,
    function(o) util.ResetForceMoveData(o, p(), n(), n()) end,
    function(o) util.ChangeChargeTargetPos(o, p()) end,
    function(o) util.JumpAction(o, { p(), p() }, { n(), n() }) end,
    function(o) util.NotifyObjectPos(o, p()) end,
    function(o) util.MoveToNearestValidPos(o, n()) end,
    function(o) o:AddComponent("LinearMotor"):Fly(p(), p(), n(), n(), n(), function() end) end,
    function(o) o:AddComponent("FlyToTarget"):FlyTo(GameObject.New("goal").transform, n(), n(), n(), n(), p()) end,
    function(_, c) c:HostHeroTryMoveToInQ7(p()) end,
    function(_, c) c:TryMoveTo(p(), flag(), flag()) end,
    function(_, c) c.shapeType, c.radius, c.colliderRadius, c.length, c.width = fuzz.random(2) - 1, n(), n(), n(), n() end,
    function(_, c) grid:QueryNeighborsWithCampConsiderFlag(c, n(), 0, n()) end,
    function(_, c) grid:QueryNearestEnemyInRangeWithHeightLimit(c, n(), n(), 0) end,
}

u.collider(u.new(1, 0, 1), 1, 1, 2)
for round = 1, fuzz.rounds(400) do
    local object = u.new(0, 0, 0, flag())
    local collider = u.collider(object, 2, 1)
    for _ = 1, 4 do
        local index = fuzz.random(#calls)
        local ok, message = pcall(calls[index], object, collider)
        assert(ok or message:find("finite"), message)
        driver.wait()
        local at, forward = object.position, object.forward
        assert(math.abs(at.x + at.y + at.z + forward.x + forward.y + forward.z) < 1 / 0, round .. ": call " .. index)
    end
    object:DestroyImmediate()
    driver.log()
end
