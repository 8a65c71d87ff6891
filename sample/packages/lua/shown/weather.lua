-- The key R brings rain, with splashes and a greyer picture, and N the evening; each again takes it away.
local panel = require("panel")
local scenery = require("shown.scenery")
local shadows = require("shown.shadows")
local walker = require("shown.walker")

local weather = { isRaining = false, isEvening = false }

local view, rain, rigs, sea
local tint   -- the camera's GradingEffect, from the first rain on

local function load(path) return GameUtil.SyncLoad(path .. ".z3kext") end

function weather.SetRain(isRaining)
    weather.isRaining = isRaining
    if not tint then
        rain.lutRain = load("arts/looks/rain.png")
        rain:SetLutRainTextureToCamera(view)
        rain:SetFollowTarget(walker.host.object)
        tint = view:GetComponent("GradingEffect")
    end
    if isRaining then rain:SunshineToRain() else rain:RainToSunshine() end
    for _, name in ipairs({ "drops", "splashes" }) do rain.gameObject:FindChild(name):SetActive(isRaining) end
end

-- The client switches the lights and what the sea reflects. All else that depends on the light follows here.
function weather.SetEvening(isEvening)
    weather.isEvening = isEvening
    local time, before = isEvening and "evening" or "day", isEvening and "day" or "evening"
    GameUtil.ChangeLightEnvironment(not isEvening)
    GameUtil.SetLightmaps({ load("maps/valley/" .. time .. "_lightmap.png") })

    rigs:FindChild(before .. " sky"):SetActive(false)
    local sky = rigs:FindChild(time .. " sky"):GetComponent("QXV2Env")
    sky.gameObject:SetActive(true)
    local ambient = sky.backLightColor
    SceneSettings.fogColor, SceneSettings.ambientSky, SceneSettings.ambientEquator = sky.fogColor, ambient, ambient
    SceneSettings.ambientGround = Color.Color(0.75 * ambient.r, 0.75 * ambient.g, 0.75 * ambient.b, 1)

    scenery.sun = rigs:FindChild(time .. " sun")
    sea.SunLight = scenery.sun:GetComponent("Light")
    shadows.Follow(walker.host.object)
end

function weather.Start()
    view, rigs = Scene.FindWithTag("MainCamera"), Scene.Find("light rigs")
    rain, sea = Scene.Find("weather"):GetComponent("Weather"), Scene.Find("sea"):GetComponent("Ocean")
end

function weather.Tick()
    if tint then tint.enabled = weather.isRaining or rain.isCanAlterWeather end   -- sunshine needs no pass
    if not walker.host or not view.activeSelf or panel.IsTyping() then return end
    if Input.KeyWentDown(Key.R) then weather.SetRain(not weather.isRaining) end
    if Input.KeyWentDown(Key.N) then weather.SetEvening(not weather.isEvening) end
end

return weather
