-- The sea: its surface is where GetHeightAt says, it reaches the horizon, and its shader follows the values.
--! options --lua @DRIVE@/image/lua
local studio, units = require("studio"), require("units")
local V, set, eye, camera, shows = studio.V, studio.set, studio.eye, studio.camera, studio.shows
set(camera, { orthographic = false, farPlane = 1000 })
local sea = GameUtil.SyncLoad("maps/sea.prefab.z3kext"):Instantiate()
local ocean, renderer = sea:GetComponent("Ocean"), sea:GetComponent("MeshRenderer")
local material = ocean.mat
local function look(x, y, z, pitch, yaw) set(eye, { position = V(x, y, z), eulerAngles = V(pitch, yaw or 0, 0) }) end
local function isWater(x, y)
    local r, _, b = driver.pixel(x, y)
    return r < 5 and b > 100
end

-- The sum of the waves after one second.
driver.wait(8)
local function wave(x, z, degrees, speed, length, exponent)
    local along = x * math.cos(math.rad(degrees)) + z * math.sin(math.rad(degrees)) + speed
    return (0.5 * math.sin(along * 2 * math.pi / length) + 0.5) ^ exponent
end
assert(math.abs(ocean:GetHeightAt(V(3, 0, 4)) - (-3 + 0.5 * wave(3, 4, 30, 1, 8, 1) + 1.5 * wave(3, 4, 47, 3, 30, 4))) < 1e-4)

-- A pole stands in the water up to that height.
local pole = studio.square(0, 0, 0, 1, 1, 0, 0)
pole.transform.localScale = V(0.3, 10, 0.001)
local function poleIsWet(x, z)
    pole.position = V(x, 0, z)
    driver.wait()
    local height = ocean:GetHeightAt(pole.position)
    local column, row = studio.place(x, height + 0.1, z)
    assert(driver.pixel(column, row) == 255, "sunk at " .. x)
    assert(isWater(studio.place(x, height - 0.1, z)), "afloat at " .. x)
end
for i = 1, 12 do
    look(i * 9, 1, i * 4 - 5, 30)
    poleIsWet(i * 9 + i % 3 - 1, i * 4)
end
ocean.WaveLength1 = 0
assert(ocean.WaveLength1 > 0)
poleIsWet(108, 48)
assert(ocean:GetHeightAt(pole.position) <= -2.5, "a wave without length adds nothing")
ocean.WaveLength1 = 30
pole:Destroy()

-- No gap up to the horizon, or to the picture's upper edge.
local function covers(left, right, top)
    for x = left, right, (right - left) / 3 do
        for y = 0, top, top / 4 do assert(isWater(math.floor(x), math.floor(y)), ("no water at %g, %g"):format(x, y)) end
    end
end
for _, view in ipairs({ { 40, 0, 92 }, { -0.5, 0, 98 }, { -0.5, -20, 35 }, { 5, 45, 199 }, { 40, 90, 199 }, { 2, 90, 199 } }) do
    look(-300, view[1], 500, view[2], 70)
    driver.wait()
    covers(0, 199, view[3])
    assert(view[2] > 0 or not isWater(100, view[3] + 12))
end
for x = 0, 30, 10 do   -- from between the waves
    look(x, ocean:GetHeightAt(V(x, 0, 0)) + 0.6, 0, 0, 70)
    driver.wait()
    covers(0, 199, 80)
end
look(0, 5, 0, 0)
camera.viewport = { x = 0, y = 0, width = 0.5, height = 1 }
local other = set(GameObject.New("other"), { position = V(900, 60, 0), eulerAngles = V(50, 180, 0) }):AddComponent("Camera")
set(other, { depth = 1, viewport = { x = 0.5, y = 0, width = 0.5, height = 1 } })
driver.wait()
covers(0, 99, 97)
covers(100, 199, 199)
ocean.MainCameraOnly = true
SceneSettings.skyColor = studio.color(0, 1, 0)
shows(150, 100, 0, 255, 0)
other.gameObject:Destroy()
camera.viewport = { x = 0, y = 0, width = 1, height = 1 }

-- Colours, on level water.
set(ocean, { WaveScale0 = -1, WaveScale1 = 0 })
look(0, 5, 0, 30)
shows(100, 100, 0, 0, 204)
local sun = set(GameObject.New("sun"), { eulerAngles = V(30, 180, 0) })
ocean.SunLight = sun:AddComponent("Light")
shows(100, 100, 0, 0, 204 * 0.75)
material:SetColor("_Glint", studio.color(1, 0, 0))
shows(100, 100, 255, 0, 204 * 0.75, 4)
shows(20, 100, 0, 0, 204 * 0.75)
material:SetTexture("ot_NormalMap0", GameUtil.SyncLoad("maps/yellow.png.z3kext"))   -- one pixel: as if there were none
studio.red(100, 100, 250, 255)
material:SetTexture("ot_NormalMap0", studio.table(2, function() return 1, 0.5, 0 end))
studio.red(100, 100, 0, 5)
material:SetTexture("ot_NormalMap0", nil)
sun.eulerAngles = V(-90, 0, 0)
shows(100, 100, 0, 0, 20)
material:SetFloat("_Reflection", 1)
assert(select(2, studio.pixel(100, 190)) > 180 and select(2, studio.pixel(100, 5)) < 20, "more sky at flat angles")
material:SetFloat("_Reflection", 0)
studio.remove(sun)
set(ocean, { WaveScale0 = 0.1, WaveSpeed0 = 0 })
material:SetColor("_Glint", studio.color(0, 0, 0))
material:SetFloat("_FoamFrom", 0.7)
driver.wait()
local foamy = 0
for z = 6, 22, 0.5 do
    local rise = (ocean:GetHeightAt(V(0, 0, z)) + 3) / 0.1
    local column, row = studio.place(0, -3 + rise * 0.1, z)
    local r = driver.pixel(column, row)
    assert(rise > 0.6 or r == 0, "foam in a trough")
    foamy = foamy + (r > 200 and 1 or 0)
end
assert(foamy > 2)
set(SceneSettings, { fog = true, fogDensity = 1, fogColor = studio.color(1, 0, 1) })
shows(100, 100, 255, 0, 255)

-- Textures scroll with the wind, by their scale.
material:SetTextureScale("ot_FoamMap", { x = 2, y = 2 })
set(ocean, { WindAngle = -5, FoamMapAngle = 400, FoamMapSpeed = 4, WaveSharpness2 = 0.5 })
assert(ocean.WindAngle == 0 and ocean.FoamMapAngle == 360 and ocean.WaveSharpness2 == 1)
driver.wait()
local before = material:GetTextureOffset("ot_FoamMap").x
driver.wait()
assert(math.abs(material:GetTextureOffset("ot_FoamMap").x - before - 1) < 1e-4)

local mesh = renderer.sharedMesh
ocean.ScreenSpaceMeshResolutionX = 200
assert(renderer.sharedMesh == mesh)
set(ocean, { ScreenSpaceMeshResolutionX = -4, ScreenSpaceMeshResolutionY = 3 })
assert(#renderer.sharedMesh.vertices == 3 and renderer.sharedMesh.vertices[2].x == 0)
shows(100, 100, 0, 0, 0)
units.logged()
ocean.ScreenSpaceMeshResolutionX = 2e9
units.logged("Ocean: at most")
GameObject.New("dry"):AddComponent("Ocean").WaveScale0 = 0 / 0
driver.wait()
units.logged("Ocean: a MeshRenderer expected on dry")
shows(100, 100, 0, 0, 0)
units.logged()

local lens = set(eye:AddComponent("OceanCamera"), { UseDepth = false })
camera.depthTexture = true
lens:Start()
lens:Update()
assert(not camera.depthTexture)
