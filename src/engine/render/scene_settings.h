#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/render/shaders/material.h"

namespace engine {

/// The numbers are stored in files.
enum class FogMode
{
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3
};

enum class AmbientMode
{
    ThreeColors = 1,   // from above, the side and below
    OneColor = 3
};

/// What holds for the whole scene. May be written at any time and in any order.
struct SceneSettings
{
    static void Describe(ClassRecord<SceneSettings>& c);
    static SceneSettings& Current();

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
    float ambientIntensity = 1;

    Color skyColor{0.45f, 0.62f, 0.82f};
    AssetRef<Material> sky;   // drawn all around on the inside of a cube, in place of the colour
};

}   // namespace engine
