#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

/// What holds for all scenes.
struct QualitySettings
{
    static void Describe(ClassRecord<QualitySettings>& c)
    {
        c.StaticField("pixelLightCount", &pixelLightCount);
        c.StaticField("skinWeights", &skinWeights);
    }

    inline static int pixelLightCount = 4;   // only kept: all lights are computed per vertex
    inline static int skinWeights = 4;       // the most bones that a vertex of a crowd's figure follows: 1, 2 or 4
};

}   // namespace engine
