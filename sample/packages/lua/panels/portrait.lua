-- The hero's face, name, level and health.
local hero = require("hero")
local panel = require("panel")

local Portrait = {}

function Portrait:Created()
    self.nameText = panel.Find(self.object, "name", "Text")
    self.points = panel.Find(self.object, "points", "Text")
    self.slider = panel.Find(self.object, "health", "Slider")
    self.slider.maxValue, self.slider.value = hero.fullHealth, hero.health
    panel.Find(self.object, "level", "Text").text = tostring(hero.level)
    self:tick()
end

function Portrait:tick()
    if self.name ~= hero.name then
        self.name, self.nameText.text = hero.name, hero.name
    end
    if self.health ~= hero.health then
        self.health = hero.health
        self.points.text = hero.health .. " / " .. hero.fullHealth
        if self.glide then self.glide:Kill(false) end
        self.glide = DOSwingUtils.SliderValueWithEase(self.slider, hero.health, 0.3, 1, 6)
    end
end

return Portrait
