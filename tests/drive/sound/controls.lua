-- The sounds of controls, and the tween of a volume.
local units, ears, panels = require("units"), require("ears"), require("panels")
local root = panels.panel("sounds")
PlayUISound = units.note "ui"

local function clickLoudness()
    driver.wait(5)
    driver.sound()
    panels.tap(200, 200)
    driver.wait(3)
    return (driver.sound())
end
local object, sound = panels.control(root, "button", 200, 200, "Button", "QGUIPlaySound")
local full = clickLoudness()
sound.volume = 0.5
assert(full > 0.02 and math.abs(clickLoudness() / full - 0.5) < 0.02)
object:GetComponent("Button").interactable = false
assert(clickLoudness() < 1e-4)
object:GetComponent("Button").interactable = true

-- The button that closes its own window clicks.
sound.audioName = "ding"
object:GetComponent("Button").onClick:AddListener(function() root:SetActive(false) end)
panels.tap(200, 200)
units.heard "ui:ding"
root:SetActive(true)

-- Each trigger plays at its own moment, and at no other.
local moments = {
    { 2, function() panels.press(200, 200) end },
    { 3, function() panels.move(900, 900) panels.release(900, 900) end },
    { 6, function() sound.enabled = false end },
    { 5, function() sound.enabled = true end },
}
for trigger = 0, 7 do
    sound.trigger = trigger
    for _, moment in ipairs(moments) do
        moment[2]()
        units.heard(moment[1] == trigger and "ui:ding" or "")
    end
end
object:Destroy()
driver.wait()
units.heard "ui:ding"

-- Without a control only the one that posts events plays.
SoundEventMan.Instance:LoadBank("tones")
object, sound = panels.control(root, "plain", 200, 200, "QGUIPlaySound", "QGUIEventPlaySound")
assert(clickLoudness() < 1e-4)
sound.audioName = "play_once"
panels.tap(200, 200)
ears.mono(400, 1)

object = GameObject.New("fading")
local source, tween = object:AddComponent("AudioSource"), object:AddComponent("TweenSound")
source.clip, source.loop = ears.clip("800.wav"), true
source:Play()
tween.from, tween.to, tween.duration = 1, 0, 2
driver.wait(8)
ears.mono(800, 0.75)
driver.wait(30)
ears.silence()
units.logged()
