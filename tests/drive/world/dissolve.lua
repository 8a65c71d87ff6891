-- Walls dissolve in a trigger, and buildings fade in. Frames last 1/8 s.
local u, view, paint = require("units"), require("flat_view"), require("paint")
local v = u.v
-- The share of the pixels around the picture's middle that aren't black.
local function cover()
    local count = 0
    for i = 0, 63 do count = count + (driver.pixel(400 + i % 8, 200 + math.floor(i / 8)) > 0 and 1 or 0) end
    return count / 64
end
local function setUp(material)
    return table.concat({ material.renderQueue, material:GetFloat("_SrcBlend"), material:GetFloat("_DstBlend"),
                          material:GetFloat("_trans_dissolve"), tostring(material:IsKeywordEnabled("_ALPHATEST_ON")) }, " ")
end

local wall, plain = GameObject.CreatePrimitive(3), GameObject.CreatePrimitive(3)
plain.position = v(1, 0, 0)
local material, untouched = paint(wall, "Lit/Dissolve", 1, 1, 1), paint(plain, "Lit", 1, 1, 1)
GameUtil.AddRigidbody()
local host = GameObject.New("host")
host:AddComponent("SphereCollider").isTrigger = true
host:AddComponent("Rigidbody").isKinematic = true
local trigger = host:AddComponent("PhyColliderTriger")
local function go(x, frames)
    host.position = v(x, 0, 0)
    driver.wait(1 + frames)   -- triggers hear of it at the end of the first
end
go(9, 1)
local whole = { view.at(0, 0) }
go(0.5, 1)
assert(cover() > 0.75 and cover() < 1)
driver.wait(25)
assert(cover() <= 0.25 and setUp(material) == "3000 5 10 1 false" and untouched.renderQueue == 2000)
-- At this frame rate the factor needs longer than 1.5 s to come down.
go(9, 20)
assert(setUp(material) == "2000 5 10 1 false")
driver.wait(4)
assert(cover() == 1 and setUp(material) == "2000 1 0 0 false")
view.shows(0, 0, whole)

-- After a short visit the time counts; the queue tells which set-up comes back.
material.renderQueue = 2450
go(0, 1)
go(9, 10)
assert(cover() < 1)
driver.wait(3)
assert(setUp(material) == "2450 1 0 0 true")
go(0, 1)
go(9, 1)
go(0, 30)   -- back before it was restored
assert(cover() <= 0.25)
trigger:ClearData()
go(9, 30)
assert(cover() <= 0.25)
go(0, 1)
wall:Destroy()
plain:Destroy()
go(9, 2)

-- Each kind of fade: gone at first, twelve steps, then the building's own material, which looks the same.
driver.step(0.02)
for type, shown in pairs({ [0] = { true, false }, { false, false }, { false, true }, { false, false } }) do
    local building = GameObject.CreatePrimitive(4)
    local renderer, own = building:GetComponent("Renderer"), paint(building, "Lit", 1, 0.5, 0)
    building.position, building.eulerAngles = v(50, 0, 0), v(-90, 0, 0)
    building:AddComponent("BuildingFadeInOut")._fadetype = type
    driver.wait()
    building.position = v(0, 0, 0)
    driver.wait()
    assert(cover() == 0)
    driver.wait(6)
    assert(cover() == 0.5)
    driver.wait(5)
    local fading = { view.at(0.015, 0.005) }
    assert(renderer.sharedMaterial ~= own)

    renderer.material.color = Color.Color(1, 0.5, 0, 0.25)
    driver.step(0.001)   -- frames without a physics step
    driver.wait()
    assert(cover() > 0 == shown[1], "under the cut-off")
    renderer.material.color, building.eulerAngles = own.color, v(90, 0, 0)
    driver.wait()
    assert(cover() > 0 == shown[2], "from behind")
    driver.step(0.02)
    building.eulerAngles = v(-90, 0, 0)
    driver.wait()
    assert(renderer.sharedMaterial == own)
    view.shows(0, 0, fading)

    for _, x in ipairs({ 50, 0, 50 }) do
        building.position = v(x, 0, 0)
        driver.wait(2)
        assert((renderer.sharedMaterial == own) == (x == 50))
    end
    building:Destroy()
end

-- What others do to a building while it fades in stays. One that can't dissolve is whole when the host has left it.
for _, shader in ipairs({ "Lit", "Lit/Dissolve" }) do
    local building = GameObject.CreatePrimitive(3)
    local renderer, own = building:GetComponent("Renderer"), paint(building, shader, 0, 1, 0)
    building.position = v(50, 0, 0)
    building:AddComponent("BuildingFadeInOut")
    driver.wait()
    building.position = v(0, 0, 0)
    driver.wait(3)
    renderer.material.color = Color.Color(1, 0, 0)
    go(0, 20)
    assert(renderer.sharedMaterial == own and own:GetFloat("_trans_dissolve") == 1)
    go(9, 100)
    assert(cover() == 1 and setUp(own) == "2000 1 0 0 false" and own.color.g == 0, setUp(own))
    building:Destroy()
end

-- A wall that was transparent when the host came, because it hid him from the camera, has its own set-up in the end.
wall = GameObject.CreatePrimitive(3)
material = paint(wall, "Lit/Dissolve", 1, 1, 1)
view.eye.position = v(0, 0, -5)
view.eye:AddComponent("CameraCoverCheck")
wall:AddComponent("CameraCoverTransparent")
wall.layer = 9
driver.wait(10)
assert(setUp(material) == "3000 1 10 0 false")
go(0, 5)
wall.layer = 0
go(9, 100)
assert(setUp(material) == "2000 1 0 0 false", setUp(material))

-- So has one of two colliders when he has left both.
wall:AddComponent("BoxCollider").center = v(1, 0, 0)
go(-0.2, 30)
go(0.6, 1)
for _, frames in ipairs({ 1, 30 }) do
    go(1.5, frames)
    assert(cover() <= 0.25, "the second still holds him")
end
go(9, 100)
assert(cover() == 1 and setUp(material) == "2000 1 0 0 false")
u.logged()
