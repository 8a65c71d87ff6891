#pragma once

#include "engine/core/game_object.h"

namespace foundation {

using namespace engine;

/// Scene objects as text, for debug output.
struct OzmicDebugHelper
{
    /// "Hero.Body.Arm": the names from the topmost ancestor down to the object.
    static std::string FormatGameObjectPath(const GameObject& obj);
};

}   // namespace foundation
