-- The sample's island: ground, shore, plants, crowd, pond, roofs, rain and evening, as a player meets them.
--! options --lua @SAMPLE@/packages/lua --size 320x180
local hud = dofile(os.getenv("DRIVE") .. "/sample/lua/hud.lua")
local V = _Vector3Ctor_
driver.wait(function() return Scene.Find("walker") and Scene.Find("flag") end)
driver.step(0.1)
driver.wait(5)
driver.log()
local host, view, follow = Scene.Find("walker"), Scene.FindWithTag("MainCamera"), GameUtil.GetMainCamera().camMain
local ground = Scene.Find("ground")
local function height(x, z) return ground.position.y + ground:GetComponent("Terrain"):SampleHeight(V(x, 0, z)) end

local function press(key) hud.press(key, 20) end
local function stand(x, z, yaw, pitch)
    host.position = V(x, height(x, z), z)
    follow.targetYaw, follow.targetPitch = yaw, pitch
    follow:ForcePosition()
    driver.wait(25)
end
-- The pixels of the middle of the picture, between the panels.
local function look(bottom, top)
    local pixels = {}
    for y = bottom, top, 2 do
        for x = 110, 230, 2 do pixels[#pixels + 1] = { driver.pixel(x, y) } end
    end
    return pixels
end
local function mean(pixels, channel)
    local sum = 0
    for _, pixel in ipairs(pixels) do sum = sum + pixel[channel] end
    return sum / #pixels
end
-- The share of those pixels that a change alters, while time stands still.
local function altered(bottom, top, change)
    driver.timescale(0)
    driver.wait()
    local before, count = look(bottom, top), 0
    change()
    driver.wait(12)
    for i, now in ipairs(look(bottom, top)) do
        if math.abs(now[1] - before[i][1]) + math.abs(now[3] - before[i][3]) > 20 then count = count + 1 end
    end
    driver.timescale(1)
    return count / #before
end
local function shareOf(name, bottom, top)
    local object = Scene.Find(name)
    local share = altered(bottom, top, function() object:SetActive(false) end)
    object:SetActive(true)
    return share
end

-- Walks follow the terrain over a hill, and end before the water.
local function walk(x, z)
    local isThere
    require("shown.walker").host:GoTo(V(x, height(x, z), z), 6, function() isThere = true end)
    for _ = 1, 200 do
        driver.wait()
        local p = host.position
        assert(math.abs(p.y - height(p.x, p.z)) < 0.1, tostring(p))
        if isThere then return p end
    end
    error("it hasn't arrived")
end
stand(40, 0.5, 270, 14)
assert(walk(62, -4.7).y > 5)
stand(3, 30, 270, 14)
local beach = walk(3, 37)
assert(beach.y > -0.01 and beach.z > 33 and not GameUtil.TestIsValidPoint(3, height(3, 43), 43))
assert(not GameUtil.TestIsValidPoint(16.5, height(16.5, -16.5), -16.5), "nor into the pond")

stand(3, 34, 270, 14)
local sea = look(104, 116)
assert(mean(sea, 3) > 1.5 * mean(sea, 1) and shareOf("sea", 104, 116) > 0.5)
stand(-3, -30, 90, 14)
assert(shareOf("woods", 100, 170) > 0.1 and shareOf("grass", 10, 80) > 0.01)
stand(-5, 4, 300, 14)
assert(Scene.Find("stands").transform.childCount > 150 and shareOf("stands", 80, 160) > 0.1)

-- The pond mirrors the houses.
stand(14, -11, 270, 14)
local mirror = Scene.Find("pond"):GetComponent("MirrorReflectionCSystem")
local withoutHouses = mirror.m_ReflectLayers - 2 ^ LayerMask.NameToLayer("SmallBuilding")
assert(altered(20, 50, function() mirror.m_ReflectLayers = withoutHouses end) > 0.1)

-- From behind a house, the host is seen through its roof; then the roof closes again.
stand(-2.5, -31, 0, 16)
local check = view:GetComponent("CameraCoverCheck")
assert(altered(70, 100, function() check.layerMask = 0 end) > 0.3)

stand(-3, -30, 90, 14)
local function colorfulness()
    local meadow = look(10, 60)
    return mean(meadow, 2) - mean(meadow, 3)
end
local sunshine = colorfulness()
press("r")
assert(colorfulness() < 0.75 * sunshine and shareOf("drops", 10, 170) > 0.002 and Scene.Find("splashes"))
press("r")
assert(math.abs(colorfulness() - sunshine) < 3 and not view:GetComponent("GradingEffect").enabled)

stand(3, 34, 270, 14)
local function sky() return driver.pixel(160, 140) end
local dayGround = mean(look(10, 40), 2)
press("n")
local red, _, blue = sky()
assert(red > blue and mean(look(10, 40), 2) < 0.85 * dayGround and Scene.Find("evening sun"))
press("n")
red, _, blue = sky()
assert(red < blue and math.abs(mean(look(10, 40), 2) - dayGround) < 3 and not Scene.Find("evening sun"))
assert(#driver.log() == 0)
