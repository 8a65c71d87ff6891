-- Moves on paths. The figures were worked out by hand.
local d, u, view = require("dramas"), require("units"), require("flat_view")
local paths = d.object("paths")

-- Each point: x, z, and fields.
local function path(name, points)
    local object = d.object(name, paths)
    for _, point in ipairs(points) do
        d.event(object, "point", "CGPathPoint", point[3]).gameObject.position = u.v(point[1], 0, point[2])
    end
    return object:AddComponent("CGPath")
end
local function move(on)
    local driven = d.object("driven")
    return d.event(d.new("moving"), "move", "WEventMove", { mPath = on.transform, mDriverType = 1, mDriver = driven.transform }), driven
end

-- Halfway along a section the spline is (-a + 9b + 9c - d) / 16.
local corner = path("corner", { { 0, 0 }, { 16, 0 }, { 16, 16 } })
local event, driven = move(corner)
driver.wait(5)
u.at(driven, 9, 0, -1)
driver.wait(8)
u.at(driven, 17, 0, 7)
assert(not event:IsFinish())
driver.wait(4)
u.at(driven, 16, 0, 16)
assert(event:IsFinish() and driven.forward.z > 0.99)

-- A closed path takes its neighbours from the other end: a is (16, 16).
local loop = path("loop", { { 0, 0 }, { 16, 0, { mTime = 0.325 } }, { 16, 16, { mTime = 0.325 } }, { 0, 0, { mTime = 0.35 } } })
d.near(loop:GetPointPercent(1), 0.325)
d.near(loop:GetPointPercent(2), 0.65)
driver.step(1 / 6)
event, driven = move(loop)
driver.wait(2)
u.at(driven, 7, 0, -2)
driver.step(u.dt)

-- Backwards it ends at the start. It looks at its target, and keeps to the ground: here the deck of the bridge.
require("field")
event, driven = move(path("deck", { { -34, 23 }, { -26, 23 } }))
event.isRaycastHit, event.mDirType, event.mTarget = true, 2, d.object("target").transform
event.mTarget.position = u.v(-30, 0, 0)
driver.wait()
event:BeginMove(false)
driver.wait(5)
u.at(driven, -30, 5, 23)
u.faces(driven, 180)
driver.wait(4)
assert(event:IsFinish())
u.at(driven, -34, 5, 23)

corner:AddInitPoint(u.v(-9, 0, 0), u.v(0, 0, 1), u.v(0, 1, 0), -1)
d.near(corner:GetSpeedAtPoints()[2].y, 0.325)
local keyed = path("keyed", { { 0, 0 }, { 1, 0, { mTime = 2, mTimeToNextSpeed = 0.5 } } })
keyed.mInitSpeed = 0
keyed:InitPathPoints()
for i, key in ipairs({ { 0, 0.01, 0 }, { 0.25, 0.5, 0 }, { 1, 0.5, 0 } }) do u.near(keyed:GetSpeeds()[i], unpack(key)) end

-- Speeds that dip below 0, and times that are none, still lead to the end.
for _, times in ipairs({ { 0.2, 3, 3 }, { 0, -1, 0 / 0 } }) do
    event, driven = move(path("hard", { { 0, 0 }, { 1, 0, { mTime = times[1] } }, { 2, 0, { mTime = times[2] } }, { 3, 0, { mTime = times[3] } } }))
    driver.wait(400)
    assert(event:IsFinish())
    u.at(driven, 3, 0, 0)
end

-- The camera's mover: a callback may start the next path; a replaced or cleared one isn't called.
path("zoom", { { 0, 0 }, { 8, 0, { mFov = 20 } } })
pcall(u.heard, "")
local mover = d.object("mover"):AddComponent("CGCameraMove")
mover:SetGameObject(paths)
mover:MoveOnPath("corner", u.note("replaced"))
driver.wait(2)
mover:MoveOnPath("zoom", function(name)
    u.note("first")(name)
    mover:MoveOnPath("zoom", u.note("second"))
end)
driver.wait(5)
u.at(view.eye, 4, 0, 0)
d.near(view.lens.fieldOfView, 40)
u.logged()
mover:MoveOnPath("nowhere", u.note("unknown"))
u.logged("failed to find path name in CameraMove prefab:nowhere")
driver.wait(20)
u.heard("first:zoom second:zoom")
mover:SetGameObject(paths)
mover:MoveOnPath("zoom", u.note("cleared"))
mover:SetGameObject(paths)
driver.wait(3)
u.at(view.eye, 8, 0, 0)
u.heard("")
u.logged()
