--! options --lua @DRIVE@/image/lua
-- Grading by tables: tone mappers against their formulas, blends, masks, and the bloom before it.
local studio = require("studio")
local shows, red, set, eye, camera = studio.shows, studio.red, studio.set, studio.eye, studio.camera
local near, paint = studio.square(-5, 0, -10, 4, 0.2, 0.4, 0.6)   -- at pixel 50, a tenth of the way to the far plane
local far = studio.square(5, 0, 70, 4, 0.2, 0.4, 0.6)             -- at 150, nine tenths
local function swap(r, g, b) return b, r, g end
local function same(...) return ... end

UtilsForLua.EnableTessaryBloom(eye, false)
UtilsForLua.AddTessaryPostProcessing(nil, 1, nil)
UtilsForLua.AddTessaryPostProcessing(eye, 2, nil)
UtilsForLua.EnableTessaryBloom(eye, false)
local grade = eye:GetComponent("TessaryColorEffect")
assert(grade.Tonemapper == 3 and grade.QualityLevel == 0 and not grade.IsBloom)

local function hable(x) return (x * (0.22 * x + 0.03) + 0.002) / (x * (0.22 * x + 0.3) + 0.06) - 0.01 / 0.3 end
local mappers = {
    [0] = function(x) return math.min(x, 1) end,
    function(x) return 1 - 2 ^ -x end,
    function(x) return hable(x) / hable(11.2) end,
    function(x) return x * (2.51 * x + 0.03) / (x * (2.43 * x + 0.59) + 0.14) end,
}
paint.color = studio.color(0.1, 0.4, 1.5)
for number, map in pairs(mappers) do
    for quality = 0, 1 do
        set(grade, { Tonemapper = number, QualityLevel = quality, ApplyDithering = quality == number % 2 })
        shows(50, 100, map(0.2) * 255, map(0.8) * 255, map(3) * 255)
    end
end
set(grade, { Tonemapper = 0, ApplyDithering = true, Exposure = 1 })
paint.color = studio.color(100.5 / 255, 0, 0)
local seen = {}
driver.wait()
for x = 40, 60 do seen[driver.pixel(x, 100)] = true end
assert(seen[100] and seen[101], "dithering mixes the two nearest steps")
paint.color = studio.color(0.2, 0.4, 0.6)
grade.Tonemapper, camera.highRange = 3, false
shows(50, 100, 51, 102, 153)

for _, size in ipairs({ 16, 32 }) do
    grade.LutTexture = studio.table(size, same)
    shows(50, 100, 51, 102, 153)
    grade.LutTexture = studio.table(size, swap)
    shows(50, 100, 153, 51, 102)
end
local swapped = grade.LutTexture
grade.LutTexture = set(Texture2D.Texture2D(256, 32, TextureFormat.RGB24, true, false), { name = "odd" })
shows(50, 100, 51, 102, 153)
studio.logged("[TessaryColor] Lut odd has invalid dimensions.")
grade.enabled = false
grade.enabled = true
studio.logged("Generate Mip Maps")

-- Each way of masking, with one table and with half of a blend.
far.layer = 3
for _, case in ipairs({ { LutTexture = swapped, BlendAmount = 0, expected = { 153, 51, 102 } },
                        { LutBlendTexture = studio.table(16, swap), BlendAmount = 0.5, expected = { 102, 77, 128 } } }) do
    grade.LutTexture, grade.LutBlendTexture, grade.BlendAmount = case.LutTexture, case.LutBlendTexture, case.BlendAmount
    shows(50, 100, unpack(case.expected))

    local key = CurveKey.CurveKey
    set(grade, { UseDepthMask = true, DepthMaskCurve = Curve.Curve({ key(0.2, 1, 0, 0), key(0.8, 0, 0, 0) }) })
    shows(50, 100, unpack(case.expected))
    shows(150, 100, 51, 102, 153)
    grade.DepthMaskCurve = Curve.Curve({ key(0, 1, 0, 0) })
    shows(150, 100, unpack(case.expected))
    grade.UseDepthMask = false

    local mask = studio.add("TessaryColorRenderMask", { RenderLayers = { studio.record("RenderLayer", { mask = 8, color = studio.color(1, 0, 0) }) } })
    shows(50, 100, 51, 102, 153)
    shows(150, 100, unpack(case.expected))
    set(mask, { RenderLayers = {}, ClearColor = studio.color(1, 1, 1) })
    shows(50, 100, unpack(case.expected))
    studio.remove(mask)
    driver.wait()
    assert(not grade.MaskTexture and eye.childCount == 0)
end

-- A timed blend calls back once, and the callback may start the next.
driver.step(0.25)
driver.wait(60)   -- blends go by the smoothed frame time
local ends = 0
grade.LutTexture = studio.flat(0, 0, 0)
grade:BlendTo(studio.flat(1, 0, 0), 0.99, function()
    ends = ends + 1
    grade:BlendTo(nil, 0, function() ends = ends + 1 end)
end)
for _, expected in ipairs({ 0, 64, 128, 193, 255 }) do shows(50, 100, expected, 0, 0) end
shows(50, 100, 51, 102, 153)
assert(ends == 2 and not grade.LutTexture)

paint.color, camera.highRange = studio.color(3, 3, 3), true
set(grade, { Tonemapper = 0, IsBloom = true, Intensity = 2, Diffusion = 6 })
local halo = red(71, 100, 15, 120)
shows(171, 100, 0, 0, 0)
shows(85, 100, 0, 0, 0)
UtilsForLua.SetTessaryBloomDiffusion(eye, 8)
red(85, 100, 4, 120)
set(grade, { Diffusion = 6, Linear = studio.color(0, 1, 0) })
shows(71, 100, 0, halo, 0)
grade.Threshold = 5
shows(71, 100, 0, 0, 0)
set(grade, { Threshold = 1, AutoExposureTexture = Texture2D.Texture2D(1, 1, TextureFormat.RGB24, false, false) })
shows(71, 100, 0, 0, 0)
studio.logged()
