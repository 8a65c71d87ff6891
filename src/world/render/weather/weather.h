#pragma once

#include "engine/post/post.h"
#include "engine/render/textures/cubemap.h"
#include "script/script_registry.h"

namespace world {

using namespace engine;

/// Changes between sunshine and rain: fades the rain's colour table in and out on a camera, and tells the rain below its
/// object whom to follow. Showing and hiding the rain is left to scripts. Maps have it under two names.
class WeatherChange : public Component
{
public:
    static void Describe(ClassRecord<WeatherChange>& c);

    /// For the first RainManager and RainSplashManager on or below its object, active or not.
    void SetFollowTarget(GameObject* targetPlayer);
    /// Each starts from its own end, whatever strength was reached.
    void SunshineToRain() { Begin(true); }
    void RainToSunshine() { Begin(false); }
    /// Gives `lutRain` to the object's GradingEffect, which is added when missing; at strength 0.
    void SetLutRainTextureToCamera(GameObject* cameraObj);

    AssetRef<Texture2D> lutRain;
    float duringTime = 0.5f;           // seconds that a change lasts
    bool isCanAlterWeather = false;    // a change is running
    Handle<GameObject> effectCamera;   // only stored
    float changeToRate = 0.4f;         // the table's strength in full rain, 0 to 1

protected:
    WeatherChange() = default;

private:
    void Late(float dt) override;
    void Begin(bool toRain);

    bool isToRain = false;
    float starTime = 0;   // game time
    float curContribution = 0;
    Handle<GradingEffect> gradingCache;
};

class Weather final : public WeatherChange
{
public:
    static void Describe(ClassRecord<Weather>& c) { c.Parent<WeatherChange>(); }
};

class WeatherManager final : public WeatherChange
{
public:
    static void Describe(ClassRecord<WeatherManager>& c) { c.Parent<WeatherChange>(); }
};

/// Two light rigs, each with the reflection that goes with it.
class SwitchLightEnvironment final : public Component
{
public:
    static void Describe(ClassRecord<SwitchLightEnvironment>& c);

    /// Shows one rig, hides the other, and makes its cube map the scene's reflection.
    void ChangeLightEnvironment(bool isDefault);

    Handle<GameObject> defaultLight;
    Handle<GameObject> otherLight;
    AssetRef<Cubemap> defaultCubemap;
    AssetRef<Cubemap> otherCubemap;
};

/// Keeps its object over the main camera, at its own height.
class SkyBoxBehavior final : public Component
{
public:
    static void Describe(ClassRecord<SkyBoxBehavior>&) {}

private:
    void Update(float dt) override;
};

/// The classes of this folder, and "AddSkyBoxBehavior" and "ChangeLightEnvironment" of GameUtil.
void DescribeWeather(script::ScriptRegistry& r);

}   // namespace world
