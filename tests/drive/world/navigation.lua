-- Paths, rays and obstacles as scripts see them.
local V = _Vector3Ctor_
local function length(path)
    local sum = 0
    for i = 2, #path do sum = sum + GameUtil.Distance(path[i - 1], path[i]) end
    return sum
end

assert(GameUtil.TestIsValidPoint(20.5, 0, 0), "without a map everything is walkable")
assert(#RecastMove.findPath(V(10, 0, 0), V(30, 0, 0)) == 2)
assert(GameUtil.CheckLinePointAvailable(V(10, 0, 0), V(30, 0, 0)))
for _, far in ipairs({ 1e9, 1e30, 0 / 0 }) do
    assert(not GameUtil.CheckLinePointAvailable(V(0, 0, 0), V(far, 0, 0)))
    assert(not GameUtil.CheckArcPointAvailable(V(far, 0, 0), V(0, 0, 1), V(0, 0, 0)))
end

require("field")
assert(GameUtil.TestIsValidPoint(19, 0, 0) and not GameUtil.TestIsValidPoint(20.5, 0, 0))
local stone = GameObject.New("stone")
assert(GameUtil.ThisPointIsValid(stone))
stone.position = V(0, 1.5, 0)
assert(not GameUtil.ThisPointIsValid(stone) and GameUtil.TestIsValidPoint(0, 1.5, 0), "only one asks for the floor")
assert(select(2, pcall(GameUtil.ThisPointIsValid, nil)):find("Lua traceback:"))

local stop = GameUtil.GetNearestValidPos(V(10, 0, 0), V(30, 0, 0))
assert(stop.x > 19 and stop.x < 19.5 and stop.z == 0 and GameUtil.TestIsValidPoint(stop.x, stop.y, stop.z))
assert(GameUtil.GetNewPosByRayFromAToB(V(20.5, 0, 0), V(30, 0, 0)).x == 20.5, "from off the mesh one gets nowhere")
assert(math.abs(length(RecastMove.findPath(V(10, 0, 0), V(30, 0, 0))) - 30) < 1, "round the wall")

local free, x, z = GameUtil.CheckLinePointAvailable(V(10, 0, 2), V(30, 0, 2))
assert(not free and x >= 18 and x < 20 and z == 2)
assert(GameUtil.CheckArcPointAvailable(V(15, 0, 0), V(0, 0, 15), V(0, 0, 0)))
assert(not GameUtil.CheckArcPointAvailable(V(18, 0, -12), V(18, 0, 12), V(0, 0, 0)))

-- Obstacles count from the next update on.
local function across() return length(RecastMove.findPath(V(-10, 0, 0), V(10, 0, 0))) end
for _, case in ipairs({
    { "Addobstacle", { 0, 0, 0, 4, 2 }, "Removeobstacle", { 0, 0, 0, 2 } },
    { "Addboxobstacle", { -1, 0, -5, 1, 2, 5 }, "Removeboxobstacle", { -1, 0, -5, 1, 2, 5 } },
}) do
    GameUtil[case[1]](unpack(case[2]))
    assert(across() == 20, across())
    GameUtil.UpdateRecast()
    assert(across() > 21.5 and not GameUtil.TestIsValidPoint(0, 0, 3))
    GameUtil[case[3]](unpack(case[4]))
    GameUtil.UpdateRecast()
    assert(across() == 20)
end

driver.log()
require("write_file")(GameUtil.GetAssetsPath() .. "/maps/cut.nav", "NAV1\255\255\255\127")
assert(RecastMove.mapload_bin("maps/cut.nav") == false and RecastMove.mapload_bin("maps/none.nav") == false)
local log = driver.log()
assert(#log == 2 and log[1].text:find("maps/cut.nav: a count of 2147483647"))
assert(not GameUtil.TestIsValidPoint(20.5, 0, 0), "the old map stays")
