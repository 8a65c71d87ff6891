/*
 * Registers what files and scripts may read and set of the scene's ambient light, lightmaps and
 * other settings. The probe and the lightmap slot are described as values, with accessors or
 * member pointers that work on any object. The settings are described as static fields instead,
 * bound to the addresses inside the one object that Current makes on its first call.
 */
#include "engine/render/scene_settings.h"

namespace engine {

void AmbientProbe::Describe(ClassRecord<AmbientProbe>& c)
{
    c.Value();
    // The lambdas capture `channel` by copy, so each property keeps its own index: 0 for red, 1
    // for green, 2 for blue.
    for (std::size_t channel = 0; const char* name : {"red", "green", "blue"}) {
        c.Property(
            name,
            [channel](AmbientProbe& probe) {
                return std::vector<float>(probe.channels[channel].begin(), probe.channels[channel].end());
            },
            [channel](AmbientProbe& probe, std::vector<float> numbers) {
                // A shorter list is filled up with zeros and a longer one is cut, so the copy
                // below can't run past the array.
                numbers.resize(Coefficients);
                std::ranges::copy(numbers, probe.channels[channel].begin());
            });
        ++channel;
    }
}

void LightmapSlot::Describe(ClassRecord<LightmapSlot>& c)
{
    c.Value();
    c.Field("color", &LightmapSlot::color);
    c.Field("direction", &LightmapSlot::direction);
    c.Field("shadowMask", &LightmapSlot::shadowMask);
}

void SceneSettings::Describe(ClassRecord<SceneSettings>& c)
{
    SceneSettings& current = Current();
    c.StaticField("fog", &current.fog);
    c.StaticField("fogMode", &current.fogMode);
    c.StaticField("fogColor", &current.fogColor);
    c.StaticField("fogDensity", &current.fogDensity);
    c.StaticField("fogStart", &current.fogStart);
    c.StaticField("fogEnd", &current.fogEnd);
    c.StaticField("ambientMode", &current.ambientMode);
    c.StaticField("ambientLight", &current.ambientLight);
    c.StaticField("ambientSky", &current.ambientSky);
    c.StaticField("ambientEquator", &current.ambientEquator);
    c.StaticField("ambientGround", &current.ambientGround);
    c.StaticField("ambientProbe", &current.ambientProbe);
    c.StaticField("ambientIntensity", &current.ambientIntensity);
    c.StaticField("skyColor", &current.skyColor);
    c.StaticField("sky", &current.sky);
    c.StaticField("reflectionMode", &current.reflectionMode);
    c.StaticField("customReflection", &current.customReflection);
    c.StaticField("lightmaps", &current.lightmaps);
    c.StaticField("lightmapMode", &current.lightmapMode);
    c.StaticField("shadowDistance", &current.shadowDistance);
}

SceneSettings& SceneSettings::Current()
{
    // Never deleted, so the addresses given out in Describe stay valid until the process ends.
    static auto& settings = *new SceneSettings;
    return settings;
}

}   // namespace engine
