/*
 * Fades the rain's colour table on a camera, swaps light rigs, keeps the sky over the main camera,
 * and registers these classes for scripts. A change of weather runs over many frames: Begin sets
 * the clock and the starting strength, then Late moves the strength until the time or the range
 * runs out. Late writes to the effect remembered by SetLutRainTextureToCamera, so without that
 * call no fade shows.
 */
#include "world/render/weather/weather.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/core/scene/scene.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/scene_settings.h"
#include "world/render/weather/rain.h"

namespace world {

void WeatherChange::Describe(ClassRecord<WeatherChange>& c)
{
    c.Field("lutRain", &WeatherChange::lutRain);
    c.Field("duringTime", &WeatherChange::duringTime);
    c.Field("isCanAlterWeather", &WeatherChange::isCanAlterWeather);
    c.Field("effectCamera", &WeatherChange::effectCamera);
    c.Field("changeToRate", &WeatherChange::changeToRate);
    c.Method("SetFollowTarget", &WeatherChange::SetFollowTarget);
    c.Method("SunshineToRain", &WeatherChange::SunshineToRain);
    c.Method("RainToSunshine", &WeatherChange::RainToSunshine);
    c.Method("SetLutRainTextureToCamera", &WeatherChange::SetLutRainTextureToCamera);
}

void WeatherChange::SetFollowTarget(GameObject* targetPlayer)
{
    // Inactive objects are searched too, so the target can be set before the rain is shown;
    // RainManager stacks its boxes from the target's height when it is enabled. A null target ends
    // the following.
    if (auto* rain = Object().GetInChildren<RainManager>(true))
        rain->followTarget = targetPlayer;
    if (auto* splashes = Object().GetInChildren<RainSplashManager>(true))
        splashes->followTarget = targetPlayer;
}

void WeatherChange::Begin(bool toRain)
{
    starTime = Time::Now();
    isCanAlterWeather = true;
    isToRain = toRain;
    curContribution = toRain ? 0 : changeToRate;
}

void WeatherChange::SetLutRainTextureToCamera(GameObject* cameraObj)
{
    if (!cameraObj)
        return Log::Error("weather's lut camera object is null!");
    auto& grading = cameraObj->GetOrAdd<GradingEffect>();
    // By now the camera has the effect even without a table, but its settings and the remembered
    // effect stay as they were.
    if (!lutRain)
        return Log::Error("lutRain is not been setted!");
    grading.lut = lutRain;
    grading.contribution = 0;
    grading.useLut = true;
    gradingCache = &grading;
}

void WeatherChange::Late(float dt)
{
    if (!isCanAlterWeather)
        return;
    // The clock ends the change even when there is no effect to fade.
    bool isOver = Time::Now() - starTime > duringTime;
    if (gradingCache) {
        // With the defaults, 0.4 in 0.5 seconds, a frame of 0.02 seconds moves the strength by
        // 0.016, so the way takes about 25 frames.
        const float step = changeToRate / duringTime * dt;
        curContribution += isToRain ? step : -step;
        // Negated so that NaN, as from a duration and a frame time of 0, ends the change as well.
        // The strength is then set to its exact end, which also removes any overshoot.
        isOver |= !(isToRain ? curContribution <= changeToRate : curContribution >= 0);
        if (isOver)
            curContribution = isToRain ? changeToRate : 0;
        gradingCache->contribution = curContribution;
    }
    isCanAlterWeather = !isOver;
}

void SwitchLightEnvironment::Describe(ClassRecord<SwitchLightEnvironment>& c)
{
    c.Field("defaultLight", &SwitchLightEnvironment::defaultLight);
    c.Field("otherLight", &SwitchLightEnvironment::otherLight);
    c.Field("defaultCubemap", &SwitchLightEnvironment::defaultCubemap);
    c.Field("otherCubemap", &SwitchLightEnvironment::otherCubemap);
    c.Method("ChangeLightEnvironment", &SwitchLightEnvironment::ChangeLightEnvironment);
}

void SwitchLightEnvironment::ChangeLightEnvironment(bool isDefault)
{
    if (defaultLight)
        defaultLight->SetActive(isDefault);
    if (otherLight)
        otherLight->SetActive(!isDefault);
    SceneSettings& scene = SceneSettings::Current();
    // The reflection changes even when a rig is missing, and the mode stays Custom afterwards.
    scene.reflectionMode = ReflectionMode::Custom;
    scene.customReflection = isDefault ? defaultCubemap : otherCubemap;
}

void SkyBoxBehavior::Update(float)
{
    if (const Camera* camera = Camera::Main()) {
        const Vector3 eye = camera->Object().Position();
        Object().SetPosition({eye.x, Object().Position().y, eye.z});
    }
}

void DescribeWeather(script::ScriptRegistry& r)
{
    r.Class<WeatherChange>().Class<Weather>().Class<WeatherManager>();
    r.Class<RainArea>().Class<RainManager>().Class<RainBox>().Class<RainSplashManager>().Class<RainsplashBox>();
    r.Class<SwitchLightEnvironment>().Class<SkyBoxBehavior>();
    r.Table("GameUtil")
        .Function("AddSkyBoxBehavior", [](GameObject& object) { object.Add<SkyBoxBehavior>(); })
        .Function("ChangeLightEnvironment", [](bool isDefault) {
            // In a scene without light rigs the call does nothing.
            if (auto* rigs = Scene::FindComponent<SwitchLightEnvironment>())
                rigs->ChangeLightEnvironment(isDefault);
        });
}

}   // namespace world
