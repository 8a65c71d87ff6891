#pragma once

#include "engine/core/scene/game_object.h"

namespace foundation {

using namespace engine;

/// Scene objects as text, for debug output.
struct OzmicDebugHelper
{
    /// "Hero.Body.Arm": the names from the topmost ancestor down to the object.
    static std::string FormatGameObjectPath(const GameObject& obj);
    /// A line for the object and each below it, indented by their depth: "Arm ((1.0, 0.5, 0.0))", with the world position.
    /// A `maxDepth` of 0 is the object alone, a negative one all of them.
    static std::string FormatObjectTree(const GameObject* obj, int maxDepth = -1);
};

}   // namespace foundation
