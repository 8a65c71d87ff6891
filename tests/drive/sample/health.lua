-- The guard's three bars and shield, a blow of the host at him, his healing, and his warnings on the hillside.
--! options --lua @SAMPLE@/packages/lua
local health, skills = require("shown.health"), require("shown.skills")
local V = _Vector3Ctor_
driver.wait(function() return Scene.Find("guard") and Scene.Find("walker") end)
local guard, host = Scene.Find("guard"), Scene.Find("walker")
local camera = GameUtil.GetMainCamera().camera
driver.resize(1280, 720)
local function seen(point)
    local place = camera.transform:InverseTransformPoint(point)
    local pixels = 360 / math.tan(math.rad(camera.fieldOfView / 2)) / place.z   -- of a unit there
    return driver.pixel(math.floor(640 + place.x * pixels), math.floor(360 + place.y * pixels))
end
local function barAt(share)
    return seen(guard.position + V(0, 2.2, 0) + camera.transform.right * (1.6 * (share - 0.5)))
end
local function groundAhead(distance)
    local point = guard.position + guard.forward * distance
    local _, hit = Physics.RayCastByVec(point + V(0, 5, 0), V(0, -1, 0), 10, 2 ^ LayerMask.NameToLayer("Terrain"))
    local r, g = seen(hit.point)
    return r > 1.5 * g and "red" or "plain"
end

host.position = guard.position + guard.right * 1.5
host.forward = guard.right * -1
GameUtil.GetMainCamera().camMain:ForcePosition()
driver.wait(30)
driver.log()
local r, g, b = barAt(0.3)
assert(b > r and r > g, "the third bar is violet")
assert(math.min(barAt(0.9)) > 180, "the shield is pale")

assert(groundAhead(1.2) == "plain")
for _, name in ipairs({ "fan warning", "box warning" }) do
    driver.wait(function() return Scene.Find(name) end)
    driver.wait(60)
    assert(groundAhead(1.2) == "red", name)
    driver.wait(40)
    assert(groundAhead(1.2) == "plain", name)
end

local frame, jolt = guard:FindChild("frame"), 0
for _ = 1, 3 do
    skills.Attack()
    for _ = 1, 60 do
        driver.wait()
        jolt = math.max(jolt, frame.localPosition:Length())
    end
end
assert(jolt > 0.05, "a blow jolts him")
assert(health.Of(guard) == 285, "the shield took the first two")
r, g, b = barAt(0.93)
assert(r > g and g > b, "the second bar is orange")
driver.wait(360)
assert(health.Of(guard) == 300)
for _, line in ipairs(driver.log()) do assert(line.kind == "Message", line.text) end
