-- The follow controller turns by itself.
local units, cameras = require("units"), require("cameras")
local rig, follow, eye, lens, host = cameras.rig, cameras.follow, cameras.eye, cameras.lens, cameras.host
local v, at, near, close = units.v, units.at, units.near, cameras.close

OnYawChanged = function() error("scripts aren't told of these turns") end
follow.AutoRotateYaw = true   -- and in a frame of 0.1 s the angles reach their targets

-- How far an angle moves in each of the next frames.
local function steps(angle, frames)
    local list = {}
    for i = 1, frames do
        local before = follow[angle]
        driver.wait()
        list[i] = follow[angle] - before
    end
    return list
end

-- A lock position ahead of the host: at once, at the largest step, to stand behind it.
follow.LockPosition = v(0, 0, 50)
local taken = steps("yawDegree", 15)
for i = 1, 12 do close(taken[i], -7) end
close(taken[13], -6)
at(eye, 0, 1.5, -6)

-- A locked transform: after half a second, a quarter of the rest a frame, between 2.5 and 7 degrees.
local foe = GameObject.New("foe")
foe.position = v(20, 0, 20)
follow.LockTrans = foe.transform
driver.step(0.125)
follow.followAutoRotYawSpeed = 2
taken = steps("yawDegree", 16)
for i, step in ipairs({ 0, 0, 0, -7, -7, -7, -6, -4.5, -3.375, -2.531, -2.5, -2.5, -2.5, -0.094, 0, 0 }) do
    close(taken[i], step, 0.01)
end
units.faces(eye, 45)

-- Less than the threshold starts nothing.
foe.position = v(20, 0, 28)
driver.wait(20)
units.faces(eye, 45)

-- Boss view keeps the lock; a destroyed one leaves the lock position.
follow:LockBossView()
follow:UnLockTarget()
follow.LockPosition = v(0, 0, -50)
follow.autoRotate = false
foe.position = v(-20, 0, 0)
driver.wait(50)
units.faces(eye, 270)
foe:Destroy()
driver.wait(50)
units.faces(eye, 0)
follow:UnLockBossView()

-- The pitch returns first, after its delay; the yaw follows without one.
follow.AutoRotatePitch, follow.autoRotate, follow.targetPitch, follow.pitchDegree = true, true, 24, 24
host.position = v(-50, 0, 50)
local yaw = follow.yawDegree
taken = steps("pitchDegree", 13)
for i, step in ipairs({ 0, 0, 0, 0, 0, 0, 0, -3.5, -2.625, -2.5, -2.5, -2.5, -0.375 }) do close(taken[i], step) end
assert(follow.yawDegree == yaw and follow.minPitch == -89)
close(steps("yawDegree", 1)[1], -7)

-- A lock 45 degrees above: the camera goes below the horizontal, but not under the ground.
local bird = GameObject.New("bird")
for _, case in ipairs({ { height = 0, pitch = -4.78 }, { height = 20, pitch = -45 }, { height = 20, below = true, pitch = 10 } }) do
    host.position = v(0, case.height, 0)
    bird.position = v(10, case.height + (case.below and -10 or 10.1), 0)
    follow.LockTrans = bird.transform
    driver.wait(60)
    close(follow.pitchDegree, case.pitch, 0.01)
end
follow:UnLockTarget()
driver.wait()
assert(follow.minPitch == 0 and not follow.autoRotate)
units.logged()
