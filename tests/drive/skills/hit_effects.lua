-- Where a blow lands on a model, and the one copy of an effect that serves all hits.
local u, view = require("units"), require("flat_view")
view.lens.orthographicSize = 20
local function seen(x, y) return table.concat({ view.at(x / 10, y / 10) }, " ") end
local v, zero, one, north = u.v, u.v(0, 0, 0), u.v(1, 1, 1), u.v(0, 0, 1)

local unit = GameObject.New("unit")
u.near(UtilsForLua.GetObjectAABBSize(unit), 0, 0, 0)
local function part(name, position, scale)
    local cube = GameObject.CreatePrimitive(Primitive.Cube)
    cube.name, cube.parent, cube.localPosition, cube.localScale = name, unit, position, scale
    return cube
end
local trunk = part("Body_01", v(0, 1, 0), v(1, 2, 1))
part("Weapon", v(3, 1, 0), one)
unit.localScale = v(2, 2, 2)
u.near(UtilsForLua.GetObjectAABBSize(unit), 2, 4, 2)
u.near(UtilsForLua.GetObjectCenterPos(unit), 0, 1, 0.35)
u.near(UtilsForLua.GetBeHitOffsetRate(), 0, 0.5, 0.35)
u.near(unit.localScale, 2, 2, 2)
trunk.name = "trunk"
u.near(UtilsForLua.GetObjectAABBSize(unit), 8, 4, 2)

assert(math.abs(GameUtil.CalcAngleFromForward(v(0, 5, 1), v(1, 0, 0)) - 90) < 1e-3)
assert(math.abs(GameUtil.CalcAngleFromForward(v(1, 0, 0), north) + 90) < 1e-3)
local direction, rise = GameUtil.CalcBeHitFxWorldDirLineWithRandom, math.sin(math.atan(0.6))
u.near(direction(v(0, 3, 2), v(0.8, 0.6, 0), 0, 0, 0), 1, rise, 0)
u.near(direction(v(0, 0, -1), v(0.8, 0.6, 0), 0, 0, 0), 1, -rise, 0)   -- the sign follows the facing's z

-- A box of 2 x 2 x 4: where the blow comes from, and where it lands.
local entry, box = GameUtil.CalcBeHitBoxSurroundWorldPos, v(2, 2, 4)
for _, case in ipairs({ { 0, 9, 0, 1.4 }, { 1, 4, 0.35, 1.4 }, { 4, 4, 0.7, 0.7 }, { 1, -4, 0.35, -1.4 },
                        { -4, -4, -0.7, -0.7 }, { -4, 4, -0.7, 0.7 }, { -1e-8, 9, 0, 1.4 } }) do
    u.near(entry(unit, v(case[1], 0, case[2]), box, 0, 0, 0), case[3], 1, case[4])
end
u.near(entry(unit, north, v(2, 2, 0), 0, 0, 0), 0.7, 1, 0)
local lowest, highest, widest = 9, 0, 0
for _ = 1, 500 do
    local point = entry(unit, north, box, 0, 45, 10)
    lowest, highest, widest = math.min(lowest, point.y), math.max(highest, point.y), math.max(widest, math.abs(point.x))
end
assert(lowest >= 1 and lowest < 1.2 and highest > 2.7 and highest < 3.001 and widest > 0.2 and widest < 0.25)
unit.position, unit.eulerAngles = v(0, 50, 0), v(0, 90, 0)
u.near(entry(unit, v(9, 50, 0), box, 0, 0, 0), 1.4, 51, 0)
u.raises("Lua traceback:", entry, nil, north, box, 0, 0, 0)

-- Two hits while the template loads: one copy, a burst in each place, and nothing more of its own accord.
local emitter, path = BehitFxEmitor.Instance, "flight/sparks.prefab.z3kext"
local function count(name) return Scene.Find(name):GetComponent("ParticleSystem").particleCount end
emitter:Init()
emitter:Emit(path, v(-5, 0, 0), zero, one, 1)
emitter:Emit(path, v(5, 3, 0), zero, v(2, 2, 2), 1)
driver.wait(function() return Scene.Find("sparks") end)
driver.wait(3)
local root = Scene.Find("ParticleTemplateRoot")
assert(root.childCount == 1 and count("sparks") == 10 and count("smoke") == 2 and count("barren") == 0)
assert(seen(-5, 0) == "255 0 0" and seen(-6.5, 0) == "0 0 0" and seen(6.5, 3) == "255 0 0" and seen(0, 0) == "0 0 0")

emitter:PlayFxOnTarget(path, unit, 1, v(2, 1, 0), v(30, 0, 0), one, 100)
u.at(Scene.Find("sparks"), 0, 51, -2)
u.near(Scene.Find("sparks").eulerAngles, 30, 180, 0)
u.faces(unit, 90)
driver.wait()
assert(count("sparks") == 0, "the speed is that of all its particles")
u.near(emitter:GetWorldRotByBaseGoAndOffset(unit, unit.position, 0, zero), 0, 90, 0)
emitter:Emit(path, v(0 / 0, 0, 0), zero, one, 1)
emitter:Emit("", zero, zero, one, 1)
emitter:PlayFxOnTarget(path, nil, 0, zero, zero, one, 1)
assert(count("sparks") == 0)

-- It recovers from the loss of its copy, of its root and of its cache.
for _, lose in ipairs({ function() Scene.Find("sparks"):Destroy() end, function() root:Destroy() end,
                        function() emitter:Clear() end }) do
    lose()
    driver.wait()
    assert(not Scene.Find("sparks"))
    emitter:Emit(path, zero, zero, one, 1)
    driver.wait(function() return Scene.Find("sparks") end)
    assert(count("sparks") == 5)
end
u.logged()
emitter:Emit("flight/paint.mat.z3kext", zero, zero, one, 1)
driver.wait(10)
u.logged("BehitFxEmitor 加载资源Asset的时候出错，资源路径为flight/paint.mat.z3kext")
