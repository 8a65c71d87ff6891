-- Arrows: their arc, late starts, moving targets, and the one report at the end.
local u = require("units")
local v, note, heard, dt = u.v, u.note, u.heard, u.dt
local zero = v(0, 0, 0)
local arrow = GameObject.New("arrow")
local updater = arrow:AddComponent("SkillEasyBulletUpdater")
local function shoot(to, o)
    GameUtil.BulletUpdater(arrow, to, zero, o.speed or 1 / 3, o.arc or 0, o.remain or 0, o.depth or 0, zero, o.passed or 0,
                           o.target, o.nose, o.onEnd or note("end"))
end

-- 10 long, rising by 6, at 10 a second: a second of flight. Its height is that of where it was before the step.
shoot(v(0, 6, 8), { arc = 0.2, remain = 6, nose = true })
for frame = 1, 6 do
    local s = 1 - (8 - (frame - 1) * 1.25) / 10
    driver.wait()
    u.at(arrow, 0, 6 * s + (8 * s - 8 * s * s) * 0.8, frame * 1.25)
    local pitch = math.atan2(6, 8) + math.atan(10 * -2 * 0.08 * (s - 0.5))
    u.near(arrow.forward, 0, math.sin(pitch), math.cos(pitch))
end
driver.wait(2)
u.at(arrow, 0, 6, 8)
heard("")
driver.wait(5)
heard("end")

-- A late start catches up, also past the end; a time scale of 0 halts it.
shoot(v(0, 0, 10), { passed = 0.05 })
u.at(arrow, 0, 0, 10 / 29 + (10 - 10 / 29) / 57)   -- it aims to arrive at the planned time
shoot(v(10, 0, 0), { passed = 1e9, remain = 30 })
u.at(arrow, 10, 0, 0)
heard("end")
shoot(v(0, 0, 10), {})
driver.timescale(0)
driver.wait(20)
u.at(arrow, 0, 0, 0)
driver.timescale(1)

-- It turns after a target at 360 degrees a second, speeds up to be in time, and flies on to where that was last.
local target = GameObject.New("target")
target.position = v(0, 0, 10)
shoot(target.position, { target = target })
target.position = v(70, 0, 0)
driver.wait()
u.at(arrow, 10, 0, 0)
u.faces(arrow, 45)
target:DestroyImmediate()
driver.wait(7)
u.at(arrow, 70, 0, 0)
heard("end")

-- Aimed downwards it is lifted only out of more than the depth.
for depth, height in pairs({ [0.5] = -6.5, [-1] = -5 }) do
    shoot(v(0, -6, 8), { depth = depth, remain = 30, arc = -3 })
    driver.wait(20)
    u.at(arrow, 0, height, 8)
    heard("end")
end

-- The end function may start the next flight, also while this one catches up, or destroy the bullet.
for _, passed in ipairs({ 0, 5 }) do
    shoot(v(0, 0, 1), { passed = passed, onEnd = function() note("first")() shoot(v(10, 0, 0), {}) end })
    driver.wait(2)
    heard("first")
    assert(arrow.position.x > 0 and arrow.position.x < 5)
    driver.wait(9)
    heard("end")
end
local kept = setmetatable({}, { __mode = "k" })
local function watched(f) kept[f] = true return f end
updater:SetTargetPos(v(0, 0, 2)):SetEndLuaCallback(watched(note("replaced"))):Build()

for _, bad in ipairs({ { speed = 0 }, { speed = -1 }, { speed = 1e-30, arc = 1e30 }, { speed = 3e38, arc = 3e38, nose = true } }) do
    for _, to in ipairs({ zero, v(3e38, -3e38, 3e38), v(0, 5, 0) }) do
        bad.onEnd = function() end
        shoot(to, bad)
        driver.wait(2)
        u.near(arrow.position, 0, 0, 0, 3.5e38)
        u.near(arrow.forward, 0, 0, 0, 1.01)
    end
end
u.raises("a finite value was expected as argument 4", shoot, zero, { speed = 0 / 0 })
u.raises("Lua traceback:", shoot, zero, { target = 5 })
u.raises("Lua traceback:", GameUtil.BulletUpdater, nil)
GameUtil.BulletUpdater(GameObject.New("no bullet"))

shoot(v(0, 0, 1), { passed = 5, onEnd = watched(function() note("last")() arrow:DestroyImmediate() end) })
arrow = GameObject.New("dropped")
arrow:AddComponent("SkillEasyBulletUpdater")
shoot(v(0, 0, 9), { onEnd = watched(note("dropped")) })
arrow:Destroy()
driver.wait(12)
heard("last")
collectgarbage()
assert(not next(kept))
u.logged()
