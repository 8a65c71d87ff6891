#pragma once

#include "engine/maths/color.h"

#include <array>
#include <string_view>

namespace skills {

/// Constants of the skill editor's windows.
struct SkillEditorConfig
{
    static constexpr int SKILL_PHASE_CNT = 3;
    static constexpr int SKILL_USELESS_PHASE = 1;
    static constexpr int MAX_PARTICLE_CNT = 20;
    static constexpr int TICK_CNT_IN_ONE_SECOND = 30;
    /// Cast start, cast release, cast end.
    static constexpr std::array<std::string_view, SKILL_PHASE_CNT> SKILL_PHASE_NAME{"施法开始", "施法出手", "施法结束"};
    static constexpr engine::Color CAMERA_BACKGROUND_COLOR{127 / 255.0f, 127 / 255.0f, 127 / 255.0f, 1};
    static constexpr bool SOUND_USE_EVENT = true;
};

}   // namespace skills
