--! options --lua @DRIVE@/image/lua
-- Pictures that go into textures: the UI blur, the grab, the screen after the opaque things, and the distortion's mask.
local studio = require("studio")
local shows, red, eye = studio.shows, studio.red, studio.eye
local square, paint = studio.square(0, 0, 0, 10, 1, 0, 0)   -- pixels 50 to 150

-- A second camera begins with the first one's picture, and leaves it on the screen.
local lens = GameObject.New("lens")
studio.set(lens:AddComponent("Camera"), { depth = 1, clear = 3, layerMask = 0 })

-- Covers the picture with a texture, while `check` runs.
local function displayed(texture, check)
    local screen, material = studio.square(0, 0, -5, 20, 1, 1, 1)
    material.mainTexture = texture
    check()
    studio.remove(screen)
end

local blur = lens:AddComponent("ImageEffectUIBlur")
assert(blur.tempRtLowB == nil and blur.EnableUIBlur)
driver.wait()   -- nobody looks
assert(blur.enabled and not blur.EnableUIBlur)
paint.color = studio.color(0, 1, 0)
shows(152, 100, 0, 0, 0)
shows(148, 100, 0, 255, 0)
displayed(blur.TempRtLowB, function()
    shows(100, 100, 255, 0, 0)
    red(153, 100, 30, 120)
    red(100, 153, 30, 120)
end)
blur:SetGray(true)
local capture = blur.tempRtLowB
for _, other in ipairs({ capture, false, print, lens }) do blur.tempRtLowB = other end
driver.pixel(0, 0)
assert(blur.EnableUIBlur, "neither writing another value than nil nor looking ends the request")
driver.wait()
displayed(capture, function() shows(100, 100, 150, 150, 150) end)
assert(blur.tempRtLowB == capture)
blur.tempRtLowB = nil
assert(not blur.EnableUIBlur and blur.TempRtLowB == capture)
assert(type(ImageEffectUIBlur.DelayToInvokeDo(error, 0)) == "userdata")
studio.remove(blur)

local grab = lens:AddComponent("ImageGrab")
driver.wait()
assert(not grab.EnableGrab, "its first frame grabs once")
paint.color = studio.color(0, 0, 1)
capture = grab.tempRtLowB
grab.EnableGrab = false
displayed(capture, function() shows(100, 100, 0, 255, 0) end)
grab.tempRtLowB = false
assert(grab.tempRtLowB == capture)
grab.tempRtLowB = nil
assert(grab.tempRtLowB == nil)
studio.remove(grab)
lens:AddComponent("EffectTexture").tempA = false   -- changes nothing

-- Neither keeps anything after its end.
for _, class in ipairs({ "ImageEffectUIBlur", "ImageGrab" }) do
    local settled
    for life = 1, 100 do
        local effect = lens:AddComponent(class)
        assert(effect.tempRtLowB == nil)
        driver.wait()
        studio.remove(effect)
        local counts = driver.objects("Texture") .. " " .. driver.objects("Material")
        if life == 50 then settled = counts end   -- the pool has let go of the other sizes
        assert(life < 100 or counts == settled, class .. ": " .. counts .. " after " .. tostring(settled))
    end
end
studio.remove(lens)

-- An effect that draws nothing leaves black for the next one, not the last frame.
grab = studio.add("ImageGrab")
local bloom = studio.add("CameraBloom")
grab.enabled = false
shows(100, 100, 0, 0, 255)
grab.enabled = true
shows(100, 100, 0, 0, 0)
studio.remove(grab, bloom)

-- A red target shifts the picture behind it: the blue square's edge moves 20 pixels left.
local distortion = studio.add("PPDistortion", { Intensity = 0.1, DownSample = 0 })
local heat = studio.square(4, 0, 5, 4, 1, 0, 0)   -- pixels 120 to 160
heat:GetComponent("MeshRenderer").enabled = false
heat:AddComponent("PPDistortionNotice")
shows(135, 100, 0, 0, 0)
shows(135, 130, 0, 0, 255)
distortion.Occlusion = true
shows(135, 100, 0, 0, 255)
heat.position = studio.V(4, 0, -5)
shows(135, 100, 0, 0, 0)
heat:SetActive(false)
shows(135, 100, 0, 0, 255)
distortion:Add(square)
studio.remove(square)
shows(100, 100, 0, 0, 0)
studio.logged()
