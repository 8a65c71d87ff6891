--! options --lua @DRIVE@/image/lua
-- The effects that are played for a moment: their pictures, their phases frame by frame, and that nothing is left of them.
local studio = require("studio")
local shows, red, eye = studio.shows, studio.red, studio.eye
driver.step(0.125)
studio.camera.background = studio.color(1, 1, 1)
local post = studio.square(0, 0, 0, 12, 0, 0, 0)   -- from pixel 40 to 160

-- Unplayed, they switch themselves off at their start.
for _, class in ipairs({ "ImageEffectRadialBlur", "ImageEffectWiggleBlur", "Vignette", "VignetteUpdater", "ImageEffectBloom",
                         "ImageEffectUIBlur", "DepthFog" }) do
    local effect = eye:AddComponent(class)
    driver.wait()
    assert(not effect.enabled, class)
    studio.remove(effect)
end

-- The radial blur, played in the frame in which it was added. At pixel 175 its four samples reach the black square one
-- by one as the strength grows.
local blur = eye:AddComponent("ImageEffectRadialBlur")
local function smeared()
    local seen = {}
    repeat
        local r = studio.pixel(175, 100)
        seen[#seen + 1] = math.floor((255 - r) / 64 + 0.5)
    until not blur.enabled or #seen > 20
    return table.concat(seen, " ")
end
blur:PlayRadialBlurExr(0.6, 0.25, 0.5)
assert(blur.Sharpness == -200 and blur.Darkness == 40)
blur.Darkness = 0
local phases = smeared()
assert(phases == "0 2 2 2 2 0 0", phases)
assert(not blur.EnableRadialBlur and blur.ticktime == 0)
blur:PlayRadialBlurExr(0.6, 0.25, 0.5)
driver.wait(6)   -- it has begun to fall
blur:PlayRadialBlurExr(0.6, 0.25, 0.5)
blur.Darkness = 0
phases = smeared()
assert(phases == "0 2 2 2 2 0 0", "played again: " .. phases)
blur:PlayRadialBlurExr(0.2, -0.25, 0.5)   -- outwards, and as long
driver.wait(3)
assert(blur.enabled)
driver.wait()
assert(not blur.enabled)

studio.set(blur, { enabled = true, imageflag = true, _MapStrength = 0, _MapDarkness = 0, _MapSharpness = -200 })
shows(162, 100, 255, 255, 255)
blur._MapStrength = 0.3
red(162, 100, 50, 140)
blur._MapSharpness = 100
shows(162, 100, 255, 255, 255)
blur.Center = _Vector2Ctor_(0, 0.5)
red(162, 100, 50, 140)
studio.set(blur, { _MapStrength = 0, _MapDarkness = 50, Center = _Vector2Ctor_(0.5, 0.5) })
red(0, 0, 150, 180)
blur.enabled = false

-- The wiggle bends a straight edge, and the bend moves.
local wiggle = studio.add("ImageEffectWiggleBlur", { _Strength = 0, Darkness = 0, WiggleAutomaticTimer = false })
studio.set(wiggle, { WiggleAmplitude = 0.03, WiggleFrequency = 10 * math.pi })
shows(157, 90, 255, 255, 255)
shows(162, 70, 0, 0, 0)
wiggle.WiggleTimer = math.pi
shows(157, 90, 0, 0, 0)
studio.set(wiggle, { WiggleAutomaticTimer = true, WiggleTimer = 1000.5, WiggleSpeed = 8, WiggleAmplitude = 0, _Strength = 0.3 })
red(162, 100, 50, 140)
assert(wiggle.WiggleTimer == 1.5)
wiggle.enabled = false
assert(not wiggle.EnableWiggleRadialBlur and wiggle.WiggleFrequency == 0)
studio.remove(post)

-- The vignette closes and opens by steps.
local vignette, updater = eye:AddComponent("Vignette"), eye:AddComponent("VignetteUpdater")
updater:Play(studio.color(0, 0, 1), 0.6, 25, 50)
local darkness = {}
repeat
    driver.wait()
    darkness[#darkness + 1] = vignette.Darkness
until not updater.enabled
assert(table.concat(darkness, " ") == "75 50 50 50 75 100" and not vignette.enabled and not vignette.EnableVignette)

vignette:PlayVignette(studio.color(0, 0, 1))
shows(0, 0, 255, 255, 255)
vignette.Darkness = 0
shows(0, 0, 0, 0, 255, 10)
shows(100, 100, 255, 255, 255)
vignette.Sharpness = 2000
shows(45, 100, 255, 255, 255)
shows(0, 100, 0, 0, 255)
vignette.Center = _Vector2Ctor_(0, 0.5)
shows(0, 100, 255, 255, 255)
vignette.Center = _Vector2Ctor_(0.5, 0.5)
vignette:PlayVignette2(studio.color(0, 0, 1))
vignette.Darkness = 0
assert(math.abs(red(0, 100, 0, 40) - red(0, 0, 0, 40)) <= 2, "it follows the edges")
shows(100, 100, 255, 255, 255)
vignette.Sharptype = 2
shows(0, 0, 255, 255, 255)
studio.logged("none of number 2")
GameObject.New("alone"):AddComponent("VignetteUpdater"):Play2(studio.color(0, 0, 0), 1, 1, 1)

local function counts() return driver.objects("Texture") .. " " .. driver.objects("Material") .. " " .. driver.objects("Mesh") end
local first
for _ = 1, 100 do
    blur:PlayRadialBlur(0, 1)
    blur.PlayTime, wiggle.enabled = 0.1, true
    updater:Play2(studio.color(1, 0, 0), 0.2, 50, 0)
    studio.pixel(0, 0)
    wiggle.enabled = false
    driver.wait(2)
    assert(not blur.enabled and not vignette.enabled)
    first = first or counts()
end
assert(counts() == first, counts() .. " after " .. first)
studio.logged()
