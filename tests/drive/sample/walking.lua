-- The sample's host runs by keys and clicks, and the wanderers keep to the walkable ground.
--! options --lua @SAMPLE@/packages/lua --size 320x180
local V = _Vector3Ctor_
driver.wait(function() return Scene.Find("walker") and Scene.Find("wanderer 20") end)
driver.step(1 / 20)
driver.log()
local host = Scene.Find("walker")

local wanderers = {}
for i = 1, 20 do
    local object = Scene.Find("wanderer " .. i)
    wanderers[i] = { object = object, last = object.position, walked = 0 }
end
local function run(frames)
    for _ = 1, frames do
        driver.wait()
        for _, each in ipairs(wanderers) do
            local p = each.object.position
            local path = RecastMove.findPath(p, p)
            assert(path[1] and GameUtil.DistanceH(p, path[1]) < 0.05, each.object.name .. " strays at " .. tostring(p))
            assert(math.abs(p.y - each.last.y) < 0.3, each.object.name .. " jumped at " .. tostring(p))
            each.walked, each.last = each.walked + GameUtil.Distance(p, each.last), p
        end
    end
end
local function hold(key, frames)
    driver.key(key, true)
    run(frames)
    driver.key(key, false)
    run(2)
end
local function at(x, y, z, tolerance)
    assert(GameUtil.Distance(host.position, V(x, y, z)) < tolerance, tostring(host.position))
end

local reports, yaw = {}
function SendPlayerMove(x, y, z, angle) reports[#reports + 1], yaw = V(x, y, z), angle end
hold("d", 20)
at(3.1, 0, -1.2, 0.01)
assert(#reports >= 7 and GameUtil.Distance(reports[#reports], host.position) == 0 and host.forward.x > 0.99)

-- After a tap he turns on while he stands, and the others hear where he looks in the end.
hold("a", 2)
run(10)
assert(host.forward.x < -0.99 and math.abs(yaw % 360 - host.eulerAngles.y) < 1, yaw)

-- A wall stops it; an arch lets it through below the deck.
host.position = V(10, 0, 0)
hold("w", 40)
assert(host.position.z > 1.5 and host.position.z < 2.2, tostring(host.position))
host.position = V(2.5, 0, 12)
hold("w", 40)
at(2.5, 0, 20, 0.01)

-- A click on the ground behind the wall: round it.
host.position = V(9, 0, 0)
run(20)
local pixel = { x = 160, y = 100 }
local goal = require("shown.camera").GroundAt(pixel)
assert(goal.z > 4, tostring(goal))
driver.touch(1, "began", pixel.x, pixel.y)
run(1)
driver.touch(1, "ended", pixel.x, pixel.y)
run(40)
assert(GameUtil.Distance(host.position, goal) > 1, "not through the wall")
run(100)
at(goal.x, 0, goal.z, 0.21)

-- Onto the bridge, over the hill or up the ramp.
require("shown.walker").host:GoTo(V(2, 5, 17), 4)
run(300)
at(2, 5.02, 17, 0.21)

run(600)
for _, each in ipairs(wanderers) do assert(each.walked > 15, each.object.name .. " walked " .. each.walked) end
assert(#driver.log() == 0)
