#pragma once

#include "engine/core/log.h"
#include "engine/maths/numbers.h"

namespace sound {

/// The volumes that scripts store for cutscenes, from 0 to 1. Nothing that plays follows them.
struct StaticAttributes
{
    inline static float MusicVolume = 1;
    inline static float SoundVolume = 1;

    static void LogValue()
    {
        engine::Log::Message("系统声音数值：" + engine::ToText(MusicVolume) + " ...  音效数值：" +
                             engine::ToText(SoundVolume));
    }
};

}   // namespace sound
