--! options --lua @DRIVE@/image/lua
-- Effects that change colours or add a halo, and the post-processing layer.
local studio = require("studio")
local shows, red, set, eye, camera = studio.shows, studio.red, studio.set, studio.eye, studio.camera
local left, paint = studio.square(-5, 0, 0, 4, 1, 0, 0)   -- pixels 30 to 70
local right = studio.square(5, 0, 0, 4, 0.2, 0.4, 0.6)    -- 130 to 170

local hsv = studio.add("ImageEffectsHueSaturationValue")
shows(150, 100, 51, 102, 153)
hsv.MasterHue = 120
shows(50, 100, 0, 255, 0)
set(hsv, { MasterHue = 0, MasterSaturation = -50, MasterValue = -20 })
shows(50, 100, 204, 102, 102)
set(hsv, { MasterSaturation = 0, MasterValue = 0, Death = true })
shows(50, 100, 76, 76, 76)
hsv.AdvancedMode = true
for i, range in ipairs({ "Reds", "Yellows", "Greens", "Cyans", "Blues", "Magentas" }) do
    local hues = { { 1, 0, 0 }, { 1, 1, 0 }, { 0, 1, 0 }, { 0, 1, 1 }, { 0, 0, 1 }, { 1, 0, 1 } }
    local own, following = hues[i], hues[i % 6 + 1]
    set(hsv, { [range .. "Hue"] = 60, [range .. "Value"] = -60 })
    paint.color = studio.color(unpack(own))
    shows(50, 100, following[1] * 102, following[2] * 102, following[3] * 102)
    paint.color = studio.color(unpack(following))
    shows(50, 100, following[1] * 255, following[2] * 255, following[3] * 255)
    set(hsv, { [range .. "Hue"] = 0, [range .. "Value"] = 0 })
end
studio.remove(hsv)

local swapped = studio.table(16, function(r, g, b) return b, r, g end)
local grading = studio.add("QXV_ColorGrading", { useColorAdjustment = true, brightness = 0.5 })
shows(150, 100, 51, 102, 153)
grading.colorGradingShader = "Hidden/QXV/ColorGrading"
shows(150, 100, 26, 51, 77)
for _, case in ipairs({ { "brightness", 1, 51, 102, 153 }, { "hue", 120, 153, 51, 102 }, { "saturation", 0, 153, 153, 153 },
                        { "contrast", 3, 204, 204, 204 }, { "useColorAdjustment", false, 51, 102, 153 },
                        { "useLut", true, 51, 102, 153 }, { "lutTex", swapped, 153, 51, 102 }, { "lutScale", 0.5, 102, 77, 128 } }) do
    grading[case[1]] = case[2]
    shows(150, 100, unpack(case, 3))
end
studio.remove(grading)
grading = studio.add("GradingEffect", { lut = swapped, contribution = 0.5 })
shows(150, 100, 51, 102, 153)
grading.useLut = true
shows(150, 100, 102, 77, 128)
studio.remove(grading)

-- Blooms: the white square gets a halo, the dim one none.
paint.color = studio.color(1, 1, 1)
local bloom = studio.add("ImageEffectBloom", { EnableBloom = true, colorMixBlend = 0 })
red(74, 100, 20, 120)
red(50, 124, 20, 120)
shows(174, 100, 0, 0, 0)
set(bloom, { colorMixBlend = 4, _color = studio.color(0, 1, 0) })
local r, g = studio.pixel(74, 100)
assert(r == 0 and g > 20)
bloom.intensity = 0
shows(74, 100, 0, 0, 0)
studio.remove(bloom)

bloom = studio.add("QXV_HDRBloom", { threshold = 0.7, sceneBloomColor = studio.color(1, 0, 0), effectBloomColor = studio.color(0, 1, 0) })
assert(bloom.range == 2.5)
r, g = studio.pixel(74, 100)
assert(r > 20 and g == 0)
shows(174, 100, 0, 0, 0)
paint.color = studio.color(2, 2, 2)
assert(select(2, studio.pixel(74, 100)) > 60, "what is brighter than white has its own colour")
local far = red(90, 100, 0, 255)
bloom.bloomRange = 8
red(90, 100, far + 3, 255)
bloom.bloomShader = "none such"
studio.logged("there is no shader none such")
shows(74, 100, 0, 0, 0)
studio.remove(bloom)
paint.color = studio.color(1, 1, 1)

-- The post-processing layer.
GameUtil.EnablePostBloom(true)
UtilsForLua.AddPostProcessingAsset(eye, "none such")
UtilsForLua.AddPostProcessingAsset(eye, "none such")
assert(eye.childCount == 1 and driver.objects("PostLayer") == 1)
local holder = eye:FindChild("PostProcessVolume")
local volume, layer = holder:GetComponent("PostVolume"), eye:GetComponent("PostLayer")
assert(volume.isGlobal and not volume.profile and layer.stopsNaN)
GameUtil.GetMainCamera().camera = camera
GameUtil.EnablePostBloom(true)
volume.profile = PostProfile.PostProfile()
GameUtil.EnablePostBloom(true)
GameUtil.EnablePostBloom(true)
GameUtil.GetMainCamera().camera = nil
red(71, 100, 8, 120)
UtilsForLua.AddPostSheenixAsset(eye, "none such")
UtilsForLua.EnablePostProcessingAsset(eye, false)
assert(eye:GetComponent("ScreenEnhancement").quality == 1)
shows(71, 100, 0, 0, 0)
layer.enabled, layer.volumeLayers = true, 2
shows(71, 100, 0, 0, 0)
layer.volumeLayers = 1
GameUtil.GetMainCamera().camera = camera
GameUtil.EnablePostBloom(false)
GameUtil.GetMainCamera().camera = nil
shows(71, 100, 0, 0, 0)

-- A curve drives the profile's radial blur, and ends with the volume off.
driver.step(0.25)
set(holder:AddComponent("Ovik_post_effect_blur"), { endTime = 1, GraphIntensityMultiplier = 0.5 })
driver.wait()
red(25, 100, 100, 200)
assert(math.abs(volume.profile.radialBlur.amount - 0.25) < 1e-3)
driver.wait(3)
assert(not volume.enabled)
shows(25, 100, 0, 0, 0)

local other = GameObject.New("other")
assert(not pcall(UtilsForLua.AddUIPostProcessing, other), "it has no camera")
other:AddComponent("Camera").enabled = false
UtilsForLua.AddUIPostProcessing(other)
assert(not other:GetComponent("PostLayer").stopsNaN)
studio.logged()
