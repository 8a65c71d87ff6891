-- The capsule, 2 high with its feet at the origin, among boxes. Each walk goes on for two seconds.
local t, u = require("trials"), require("units")

local function walker(x, y, z)
    return t.authored("CharacterController", { center = u.v(0, 1, 0) }, t.object("walker", x, y, z))
end
local function slope(degrees)   -- rises along x from x = 2 on
    local angle = math.rad(degrees)
    t.block(2 + 0.5 * math.sin(angle), -0.5 * math.cos(angle), 0, 40, 1, 40, degrees)
end
local function wall() return t.block(3.5, 2, 0, 1, 4, 40) end

local walks = {
    { "free", speed = { 3, 9, -1 }, ends = { 6, 0, -2 } },
    { "from a height", from = { 0, 5, 0 }, speed = { 1, 0, 0 }, ends = { 2, 0, 0 } },
    { "out of the ground", from = { 0, -0.6, 0 }, speed = { 0, 0, 0 }, ends = { 0, 0, 0 } },
    { "against a wall", build = wall, speed = { 3, 0, 0 }, ends = { 2.5, 0, 0 } },
    { "not through a thin one", build = function() t.block(3, 2, 0, 0, 4, 40) end,
      speed = { 900, 0, 0 }, ends = { 2.5, 0, 0 } },
    { "along a wall", build = wall, speed = { 3, 0, 2 }, ends = { 2.5, 0, 4 } },
    { "along it at a flat angle", from = { 2.49, 0, -8 }, build = wall, speed = { 0.1, 0, 8 }, ends = { 2.5, 0, 8 } },
    { "into a corner", build = function() wall() t.block(0, 2, 2.5, 40, 4, 1) end,
      speed = { 3, 0, 3 }, ends = { 2.5, 0, 1.5 } },
    { "against a beam", build = function() t.block(3.5, 1, 0, 1, 0.4, 40) end,
      speed = { 3, 0, 0 }, ends = { 2.5, 0, 0 } },
    { "under a lintel", build = function() t.block(3.5, 2.6, 0, 1, 1, 40) end,
      speed = { 3, 0, 0 }, ends = { 6, 0, 0 } },
    { "through a trigger", build = function() wall().isTrigger = true end, speed = { 3, 0, 0 }, ends = { 6, 0, 0 } },
    { "with a shield of its own", speed = { 3, 0, 0 }, ends = { 6, 0, 0 },
      build = function(object)
          select(2, t.block(0.8, 1, 0, 0.2, 1, 1)).transform:SetParent(object.transform, true)
      end },
    { "onto a kerb", build = function() t.block(12, 0, 0, 20, 0.2, 40) end,
      speed = { 3, 0, 0 }, ends = { 5.9, 0.1, 0 }, slack = 0.1 },
    { "off a ledge", from = { 0, 2, 0 }, build = function() t.block(0, 1, 0, 2, 2, 2) end, speed = { 3, 0, 0 },
      ends = { 6, 0, 0 }, slack = 0.1 },
    { "not up a steep slope", build = function() slope(60) end,
      speed = { 3, 0, 0 }, ends = { 2 - 0.5 * math.tan(math.rad(30)), 0, 0 } },
    { "twice the size", build = function(object) wall() object.localScale = u.v(2, 2, 2) end,
      speed = { 3, 0, 0 }, ends = { 2, 0, 0 } },
}

local cases = {}
for _, walk in ipairs(walks) do
    for _, rate in ipairs({ 20, 120 }) do
        cases[#cases + 1] = { walk[1] .. " at " .. rate .. " Hz", function()
            driver.step(1 / rate)
            driver.wait()
            t.floor()
            local controller, object = walker(unpack(walk.from or {}))
            if walk.build then walk.build(object) end
            for _ = 1, 2 * rate do
                controller:SimpleMove(u.v(unpack(walk.speed)))
                driver.wait()
            end
            u.at(object, walk.ends[1], walk.ends[2], walk.ends[3], walk.slack or 0.03)
            assert(controller.isGrounded)
        end }
    end
end

cases[#cases + 1] = { "falls by gravity, however often it is moved", function()
    local controller, object = walker()
    for _ = 1, 120 do
        controller:SimpleMove(u.v(1, 0, 0))
        controller:SimpleMove(u.v(1, 0, 0))
        controller:SimpleMove(u.v(0 / 0, 0, 1 / 0))
        driver.wait()
    end
    u.at(object, 2, -9.81 / 2, 0, 0.05)
    assert(not controller.isGrounded)
end }
cases[#cases + 1] = { "climbs a gentle slope and stays there, slips off a steep one", function()
    t.floor()
    slope(30)
    local controller, object = walker()
    for _ = 1, 240 do
        controller:SimpleMove(u.v(4, 0, 0))
        driver.wait()
    end
    local top = object.position
    assert(top.x > 6)
    t.near(top.y, (top.x - 2) * math.tan(math.rad(30)) + 0.5 / math.cos(math.rad(30)) - 0.5, 0.03)
    driver.wait(120)
    u.at(object, top.x, top.y, 0)
    controller.slopeLimit = 20
    driver.wait(360)
    t.near(object.position.y, 0, 0.03)
end }
cases[#cases + 1] = { "never gets through a mesh's ground or into a heap of tilted boxes", function()
    local random = require("fuzz").random
    local function within(reach) return (random(2001) - 1001) / 1000 * reach end
    t.keep(require("field"))
    local boxes = {}
    for i = 1, 30 do
        boxes[i] = select(2, t.block(within(7), 0, within(7), 2, 2, 2))
        boxes[i].eulerAngles = u.v(within(90), within(90), within(90))
    end
    local controller, object = walker(0, 3, 0)
    for _ = 1, require("fuzz").rounds(200) do
        driver.step(1 / (9 + random(110)))
        local at, x, z = object.position, within(9), within(9)
        for _ = 1, 40 do
            controller:SimpleMove(u.v(2 * (x - at.x), 0, 2 * (z - at.z)))
            driver.wait()
            at = object.position
            assert(at.y > -0.03 and at.y < 3.01, at.y)
            for _, box in ipairs(boxes) do
                local p = box.transform:InverseTransformPoint(u.v(at.x, at.y + 0.5, at.z))
                local function beyond(x) return math.max(math.abs(x) - 1, 0) ^ 2 end
                local distance = math.sqrt(beyond(p.x) + beyond(p.y) + beyond(p.z))
                assert(distance > 0.47, distance)
            end
        end
    end
end }
t.run(cases)
