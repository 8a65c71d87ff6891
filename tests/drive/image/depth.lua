--! options --lua @DRIVE@/image/lua
-- Effects that read the depth: fog against its formulas, depth of field, caustics.
local studio = require("studio")
local shows, red, set, eye, camera, V = studio.shows, studio.red, studio.set, studio.eye, studio.camera, studio.V
set(camera, { orthographic = false, fieldOfView = 90 })

-- A black wall 20 away, in white fog. Pixel 150, 100 sees it 10 to the right, pixel 100, 50 10 below the camera.
local wall = studio.square(0, 0, 0, 36, 0, 0, 0)
set(SceneSettings, { fogColor = studio.color(1, 1, 1), fogMode = 1, fogStart = 10, fogEnd = 50, fogDensity = 0.04 })
local fog = studio.add("DepthFog", { heightFog = false })
local function fogged(x, y, share) shows(x, y, share * 255, share * 255, share * 255, 3) end
fogged(150, 100, 0.25)
fogged(2, 2, 0)   -- the sky
fog.useRadialDistance = true
fogged(150, 100, (math.sqrt(500) - 10) / 40)
set(fog, { useRadialDistance = false, startDistance = 5 })
SceneSettings.fogMode = 2
fogged(150, 100, 1 - math.exp(-0.6))
SceneSettings.fogMode = 3
fogged(150, 100, 1 - math.exp(-0.36))
SceneSettings.fogMode = 2
set(fog, { startDistance = 0, distanceFog = false, heightFog = true, height = -5, heightDensity = 0.5 })
local inLayer = math.sqrt(500) / 2 * 2.5 * 0.5   -- half of the way, 2.5 deep on average
fogged(100, 150, 0)
fogged(100, 50, 1 - math.exp(-0.04 * inLayer))
fog.distanceFog = true
fogged(100, 50, 1 - math.exp(-0.04 * (inLayer + 20)))
set(fog, { distanceFog = false, height = 2 })
fogged(100, 100, 1 - math.exp(-0.04 * 20 * 2 * 0.5))
fog.heightFog = false
fogged(100, 100, 0)
studio.remove(fog, wall)

-- Two white squares with an edge at pixel 75 and 125, the left one 10 away and the right one 80.
local near = studio.square(-5, 0, -10, 5, 1, 1, 1)
local far = studio.square(40, 0, 60, 40, 1, 1, 1)
local dof = studio.add("EasyDof", { maxBlurSize = 4 })
for _, case in ipairs({ { false, 0 }, { false, 1 }, { false, 2 }, { true, 0 }, { true, 2 } }) do
    dof.highResolution, dof.blurSampleCount = unpack(case)
    red(73, 100, 250, 255)
    red(123, 100, 20, 160)
end
dof.focalTransform = far.transform
red(73, 100, 60, 240)
red(126, 100, 250, 255)
dof.aperture = 0
shows(73, 100, 255, 255, 255)
set(dof, { aperture = 1, visualizeFocus = true })
shows(60, 100, 255, 255, 255)
shows(150, 100, 0, 0, 0)
far.position, dof.aperture = V(0, 0, 60), 0.5   -- now behind the near one's edge
red(77, 100, 0, 2)
dof.nearBlur = true
red(77, 100, 30, 250)
set(dof, { focalSize = 3, maxBlurSize = 0 })
driver.wait()
driver.pixel(0, 0)
assert(dof.focalSize == 2 and math.abs(dof.maxBlurSize - 0.1) < 1e-6)
studio.remove(dof, near, far)

-- Caustics light a floor and no wall, by the height of the sun, and drift.
local floor = studio.square(0, -5, 0, 100, 0, 0, 0)
floor.eulerAngles = V(90, 0, 0)
studio.square(0, 0, 0, 30, 0, 0, 0)
local caustics = studio.add("CausticsImageEffect", { PatternAngle0 = -5, PatternAngle1 = 400, PatternSpeed1 = -1, PatternSpeed0 = 0 })
assert(caustics.PatternAngle0 == 0 and caustics.PatternAngle1 == 360 and caustics.PatternSpeed1 == 0)
driver.wait(function() return caustics.CausticsMaterial end)
shows(100, 30, 102, 102, 102)
shows(100, 120, 0, 0, 0)
local sun = GameObject.New("sun")
sun.eulerAngles = V(30, 0, 0)
caustics.SunLight = sun:AddComponent("Light")
shows(100, 30, 51, 51, 51)

local stripes = Texture2D.Texture2D(2, 1, TextureFormat.RGB24, false, false)
stripes:SetPixel(0, 0, studio.color(1, 1, 1))
stripes.filter = TextureFilter.Point
caustics.CausticsMaterial:SetTexture("ot_Pattern0", stripes)
caustics.CausticsMaterial:SetTextureScale("ot_Pattern0", _Vector2Ctor_(0.125, 0.125))
local before = studio.pixel(120, 30)
driver.step(0.25)
caustics.PatternSpeed0 = 16   -- one stripe a frame
assert(math.abs(math.abs(studio.pixel(120, 30) - before) - 25) <= 2)
caustics.EnableCaustics = false
shows(100, 30, 0, 0, 0)
studio.logged()
