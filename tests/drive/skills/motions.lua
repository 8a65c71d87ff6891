-- Motors, homing flights and jumps through keys.
local u = require("units")
local v, note, heard, dt = u.v, u.note, u.heard, u.dt
local zero = v(0, 0, 0)

-- A motor waits for its flight, may pass its goal, and reports once.
local arrow, target = GameObject.New("arrow"), GameObject.New("target")
local motor = arrow:AddComponent("LinearMotor")
local function landed(object, timedOut) note("landed")(object == arrow, timedOut) end
arrow.position = v(1, 0, 0)
driver.wait(2)
motor:Fly(zero, v(3.5, 0, 0), 8, 9, 0.2, landed)
u.faces(arrow, 90)
driver.wait(2)
u.at(arrow, 3, 0, 0)
heard("")
driver.wait(3)
u.at(arrow, 4, 0, 0)
heard("landed:true:false")

-- It follows an object, then its last place, until the time is up.
target.position = v(50, 0, 0)
motor:Fly(zero, target, 8, 0.375, 0.2, landed)
target.position = v(4, 0, 50)
driver.wait()
target:DestroyImmediate()
driver.wait(4)
u.at(arrow, 4, 0, 3)
heard("landed:true:true")
u.raises("Motor.Fly #3 must be EC.Vector3 or GameObject", motor.Fly, motor, zero, 5, 1, 1, 1)
u.raises("Motor.Fly #7 must be function", motor.Fly, motor, zero, zero, 1, 1, 1)

local orb, hero = GameObject.New("orb"), GameObject.New("hero")
hero.position = v(10, 0, 0)
local flight = orb:AddComponent("FlyToTarget")
flight:FlyTo(hero.transform, 2, 1.5, 2, 0.5, v(0, 1, 0))
flight:RegisterOnFlyToEnd(function(id) note("home")(id:match("^%d+$") ~= nil) end)
local x, y, time = 0, 0, 0
repeat
    heard("")
    driver.wait()
    local homing, blend = math.min(1, dt * 2 * (time + 1) ^ 2), math.min(1, time * 1.5)
    x, y = x + (10 - x) * homing * blend, y + dt * 2 * (1 - blend) + (1 - y) * homing * blend
    time = time + dt
    u.at(orb, x, y, 0)
until (x - 10) ^ 2 + (y - 1) ^ 2 <= 0.25
heard("home:true")
assert(flight.isnil and not orb.isnil)

-- A jumper with a model faces its way, and the model with it.
local frog, model = GameObject.New("frog"), GameObject.New("model")
model.parent, model.forward = frog, v(0, 0, -1)
model:AddComponent("ActionComponent")
GameUtil.JumpAction(frog, { v(2, 2, 0), v(2, 0, 4) }, { 0.25, 0.75 })
local jump = frog:GetComponent("JumpMotion")
for _, at in ipairs({ { 1, 1, 0, 90 }, { 2, 2, 0 }, { 2, 1.5, 1 }, { 2, 1, 2 }, { 2, 0.5, 3 }, { 2, 0, 4 } }) do
    assert(not jump.isnil)
    driver.wait()
    u.at(frog, unpack(at, 1, 3))
    u.faces(model, at[4] or 0)
end
assert(jump.isnil)

jump = frog:AddComponent("JumpMotion")
jump:RegisterOnFallGround(note("key"))
jump:RegisterOnMotionEnd(note("end"))
driver.wait(2)
jump:StartMotion({ zero, zero, v(1, 1, 1) }, { 0.05, 0.1, 0.2 })
driver.wait()
heard("key:0 key:0")
driver.wait(3)
heard("key:1 end")

-- It ends on its last key also when it is started before its update in the same frame, and by its own callback.
jump = frog:AddComponent("JumpMotion")
jump:StartMotion({ zero }, { 9 })
driver.wait()
jump:RegisterOnFallGround(function()
    u.at(frog, 8, 0, 0)
    jump:RegisterOnFallGround(note("again"))
    jump:StartMotion({ v(8, 0, 8) }, { 0.25 })
end)
function TickGame()
    function TickGame() end
    jump:StartMotion({ v(8, 0, 0) }, { 0.5 })
end
driver.wait(8)
heard("again:1")
u.at(frog, 8, 0, 8)

u.raises("JumpAction: param 3 must be table", GameUtil.JumpAction, frog, {})
u.raises("2 times and 1 positions", GameUtil.JumpAction, frog, { zero }, { 1, 2 })
u.raises("0 times", GameUtil.JumpAction, frog, {}, {})
assert(not frog:GetComponent("JumpMotion"))
u.logged()
