-- The sample's image effects: the looks of the key L, a dash, low health, the cave's mood and the menu's glass.
--! options --lua @SAMPLE@/packages/lua --size 320x180
local hud = dofile(os.getenv("DRIVE") .. "/sample/lua/hud.lua")
driver.wait(function() return Scene.Find("walker") end)
driver.wait(30)
driver.log()
local view, host = Scene.FindWithTag("MainCamera"), Scene.Find("walker")

-- Figures throw their shadows from below "Players", also the two that a mount has taken out of their entity.
for _, name in ipairs({ "walker", "horse", "horseman" }) do
    local figure = Scene.Find("Players"):FindChild(name)
    assert(figure and figure.layer == LayerMask.NameToLayer("Player"), name)
end

local function press(key) hud.press(key, 3) end

for _, name in ipairs({ "Depth of field", "Depth fog", "Caustics", "Wiggle", "Death" }) do
    press("l")
    assert(Scene.Find("look"):FindChild("text"):GetComponent("Text").text == name)
    driver.pixel(0, 0)
end
local r, g, b = driver.pixel(160, 20)
assert(r == g and g == b, "the dead see grey")
press("l")
r, g, b = driver.pixel(160, 20)
assert(r ~= b and not view:GetComponent("EasyDof"))

local start = host.position
press("Space")
assert(view:GetComponent("ImageEffectRadialBlur").EnableRadialBlur)
driver.wait(10)
assert(driver.objects("FadeInOut") > 1, "it leaves afterimages")
driver.wait(45)
assert(driver.objects("FadeInOut") == 0)
assert((host.position - start):Length() > 3 and not view:GetComponent("ImageEffectRadialBlur").enabled)

-- The fire hurts, and red closes in until the health is back.
local hero = require("hero")
host.position = Scene.Find("fireplace").position
driver.step(0.1)
driver.wait(40)
r, g = driver.pixel(160, 179)
assert(hero.health < 200 and r > 1.5 * g)
host.position = _Vector3Ctor_(-50, 0, -45)
hero.health = 900
driver.wait(20)
assert(not view:GetComponent("Vignette").enabled)
assert(view:GetComponent("TessaryColorEffect").LutTexture == Scene.Find("cave mood"):GetComponent("TessaryColorVolume").LutTexture)

hud.tap("menu button")
local glass = Scene.Find("glass"):GetComponent("RawImage")
assert(glass.texture and glass.uvRect.x > 0.5 and not Scene.Find("glass camera"):GetComponent("Camera").enabled)
for _, line in ipairs(driver.log()) do assert(line.kind == "Message", line.text) end
