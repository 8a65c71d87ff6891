#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/color.h"

namespace engine {

/// How a light went into the lightmaps. Kept for maps and scripts; it doesn't change the picture.
struct LightBaking
{
    static void Describe(ClassRecord<LightBaking>& c);

    int probeIndex = -1;    // -1: none
    int maskChannel = -1;   // of the shadow mask; -1: none
    int bakeType = 0;
    int mixedMode = 0;
    bool isBaked = false;
};

/// Light from far away, along its object's forward. The first four that are enabled shine.
class Light final : public Component
{
public:
    static void Describe(ClassRecord<Light>& c);

    Color color = Color::White();
    float intensity = 1;
    LightBaking baking;

private:
    void Enabled() override;
    void Disabled() override;
};

}   // namespace engine
