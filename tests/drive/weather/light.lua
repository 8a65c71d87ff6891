-- The rain's tint, the two light rigs, and the sky that follows the camera.
--! options --lua @DRIVE@/image/lua
local studio, units = require("studio"), require("units")
local V, set, eye, shows = studio.V, studio.set, studio.eye, studio.shows
local _, paint = studio.square(0, 0, 0, 10, 1, 0, 0)
local swapped = studio.table(16, function(r, g, b) return b, g, r end)
local function tinted(share) shows(100, 100, 255 * (1 - share), 0, 255 * share, 3) end

for _, class in ipairs({ "Weather", "WeatherManager" }) do
    local weather = GameObject.New("weather"):AddComponent(class)
    weather:SetFollowTarget(eye)
    weather:SetLutRainTextureToCamera(nil)
    units.logged("weather's lut camera object is null!")
    weather:SetLutRainTextureToCamera(eye)
    units.logged("lutRain is not been setted!")
    weather.lutRain = swapped
    weather:SunshineToRain()
    for _ = 1, 5 do tinted(0) end
    assert(not weather.isCanAlterWeather, "without a camera it only counts its time")

    weather:SetLutRainTextureToCamera(eye)
    weather:SunshineToRain()
    for _, share in ipairs({ 0.1, 0.2, 0.3, 0.4, 0.4, 0.4 }) do tinted(share) end
    assert(not weather.isCanAlterWeather)
    weather:SunshineToRain()
    tinted(0.1)
    weather:RainToSunshine()
    tinted(0.3)
    weather.duringTime = 0.2   -- over before the steps have got there
    weather.changeToRate = 0.1
    tinted(0)
    set(weather, { duringTime = 0, changeToRate = 1 }):SunshineToRain()
    tinted(1)
    studio.remove(eye:GetComponent("GradingEffect"))
end

GameUtil.ChangeLightEnvironment(false)
GameUtil.SyncLoad("maps/weather.prefab.z3kext"):Instantiate()
set(SceneSettings, { ambientIntensity = 0, skyColor = studio.color(0, 0, 1) })
set(paint, { shader = "Lit", color = studio.color(1, 1, 1) }):SetFloat("_Reflection", 0.5)
shows(100, 100, 128, 128, 255)
GameUtil.ChangeLightEnvironment(false)
shows(100, 100, 51 + 128, 128, 0)
GameUtil.ChangeLightEnvironment(true)
shows(100, 100, 128, 128, 255)

local sky = set(GameObject.New("sky"), { position = V(1, 500, 1) })
GameUtil.AddSkyBoxBehavior(sky)
eye.position = V(30, 4, -8)
driver.wait()
units.at(sky, 30, 500, -8)
units.raises("Lua traceback:", GameUtil.AddSkyBoxBehavior, 5)
units.logged()
