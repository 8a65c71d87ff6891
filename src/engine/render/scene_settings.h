#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/render/shaders/material.h"
#include "engine/render/textures/cubemap.h"

#include <array>

namespace engine {

/// The numbers are stored in files; any other counts as 3.
enum class FogMode
{
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3
};

enum class AmbientMode
{
    Probe = 0,
    ThreeColors = 1,   // from above, the side and below
    OneColor = 3
};

enum class ReflectionMode
{
    SkyColor = 0,
    Custom = 1
};

/// Ambient light by direction, as spherical harmonics. For the normal (x, y, z) a channel is
///
///     c0 + c1 y + c2 z + c3 x + c4 xy + c5 yz + c6 (3zz - 1) + c7 xz + c8 (xx - yy)
///
/// and not below 0. In files: `red`, `green` and `blue`, nine numbers each.
struct AmbientProbe
{
    static void Describe(ClassRecord<AmbientProbe>& c);

    static constexpr std::size_t Coefficients = 9;

    /// The same from all sides.
    static AmbientProbe Even(const Color& color) { return {{{{color.r}, {color.g}, {color.b}}}}; }

    std::array<std::array<float, Coefficients>, 3> channels{};   // red, green, blue
};

/// Baked light, for the renderers whose `lightmap` is this slot's number.
struct LightmapSlot
{
    static void Describe(ClassRecord<LightmapSlot>& c);

    AssetRef<Texture2D> color;   // half the light; without it they are lit like all others
    // Kept for scenes and scripts; they don't change the picture.
    AssetRef<Texture2D> direction;
    AssetRef<Texture2D> shadowMask;
};

/// What holds for the whole scene. May be written at any time and in any order.
struct SceneSettings
{
    static void Describe(ClassRecord<SceneSettings>& c);
    static SceneSettings& Current();

    /// The colour texture of a slot; null when there is none, or no such slot.
    Texture2D* Lightmap(int slot) const
    {
        const auto index = static_cast<std::size_t>(slot);
        return index < lightmaps.size() ? lightmaps[index].color.Get() : nullptr;
    }

    bool fog = false;
    FogMode fogMode = FogMode::ExponentialSquared;
    Color fogColor{0.5f, 0.5f, 0.5f};
    float fogDensity = 0.01f;
    float fogStart = 0;   // of linear fog, in the world's units from the camera
    float fogEnd = 300;

    AmbientMode ambientMode = AmbientMode::OneColor;
    Color ambientLight{0.35f, 0.37f, 0.42f};   // the one colour
    Color ambientSky{0.35f, 0.37f, 0.42f};
    Color ambientEquator{0.25f, 0.27f, 0.3f};
    Color ambientGround{0.12f, 0.11f, 0.1f};
    AmbientProbe ambientProbe = AmbientProbe::Even(ambientLight);
    float ambientIntensity = 1;

    Color skyColor{0.45f, 0.62f, 0.82f};
    AssetRef<Material> sky;   // drawn all around on the inside of a cube, in place of the colour; see "Sky"

    ReflectionMode reflectionMode = ReflectionMode::SkyColor;
    AssetRef<Cubemap> customReflection;   // none: the sky's colour

    std::vector<LightmapSlot> lightmaps;
    int lightmapMode = 0;        // only kept
    float shadowDistance = 40;   // only kept
};

}   // namespace engine
