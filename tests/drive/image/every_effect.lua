--! options --lua @DRIVE@/image/lua
-- Every effect leaves a flat picture flat in a part of the screen, after a resize down to one pixel, and beside no
-- camera; and nothing is left of it after a hundred lives.
local studio = require("studio")
local camera = studio.camera
local neutral = {
    ImageEffectBloom = { EnableBloom = true }, ImageEffectRadialBlur = { imageflag = true, _MapDarkness = 0 },
    ImageEffectWiggleBlur = { Darkness = 0 }, Vignette = { EnableVignette = true, Darkness = 100 },
    ImageEffectsHueSaturationValue = {}, QXV_HDRBloom = { threshold = 0.7 }, QXVScreenGain = { downSample = 0 },
    QXV_ColorGrading = { colorGradingShader = "Hidden/QXV/ColorGrading", useColorAdjustment = true },
    DepthFog = {}, EasyDof = { nearBlur = true }, CausticsImageEffect = {}, PPDistortion = {}, CameraBloom = {},
    TessaryColorEffect = { LutTexture = studio.table(16, function(...) return ... end), UseVolumes = true, Threshold = 2 },
    TessaryColorRenderMask = {}, GradingEffect = { lut = studio.table(16, function(...) return ... end), useLut = true },
}
camera.background, camera.viewport = studio.color(0.2, 0.4, 0.6), _RectCtor_(0.5, 0.5, 0.5, 0.5)
local function counts() return driver.objects("Texture") .. " " .. driver.objects("Material") .. " " .. driver.objects("GameObject") end

for class, fields in pairs(neutral) do
    local alone = GameObject.New("alone")
    studio.set(alone:AddComponent(class), fields)
    driver.resize(2, 2)
    local effect = studio.add(class, fields)
    studio.shows(1, 1, 51, 102, 153)
    driver.resize(40, 24)
    studio.shows(30, 18, 51, 102, 153)
    studio.shows(19, 11, 0, 0, 0)
    studio.remove(effect, alone)

    local settled
    for life = 1, 100 do
        effect = studio.add(class, fields)
        studio.pixel(0, 0)
        studio.remove(effect)
        driver.wait()
        if life == 30 then settled = counts() end   -- the pool has let go of the other sizes
    end
    assert(counts() == settled, class .. ": " .. counts() .. " after " .. settled)
end
studio.logged()
