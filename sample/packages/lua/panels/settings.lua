-- A toggle, a slider and a dropdown, each with an effect that one sees at once.
local panel = require("panel")

local Settings = {}

local weathers = { "Clear  晴", "Haze  薄雾", "Fog  浓雾" }
local sights = { 1, 0.5, 0.25 }   -- in each of them, as a part of the map's own

function Settings:Created()
    self.follow = GameUtil.GetMainCamera().camMain
    self.distance = panel.Find(self.object, "distance", "Slider")
    self.fogStart, self.fogEnd = SceneSettings.fogStart, SceneSettings.fogEnd
    GameUtil.SetDropdownOptions(panel.Find(self.object, "weather", "Dropdown"), weathers)
    self:tick()
end

-- The wheel and a pinch change the distance too.
function Settings:tick()
    self.distance.value = self.follow.defaultFollowDistance
end

function Settings:onBoolValueChanged(_, isOn)
    if not self.frameRate then
        self.frameRate = GameObject.New("frame rate display")
        self.frameRate:AddComponent("FPS")
    end
    self.frameRate:SetActive(isOn)
end

function Settings:onFloatValueChanged(_, distance)
    self.follow.defaultFollowDistance = distance
end

function Settings:onIntValueChanged(_, index)
    local sight = sights[index + 1]
    SceneSettings.fogStart, SceneSettings.fogEnd = self.fogStart * sight, self.fogEnd * sight
end

return Settings
