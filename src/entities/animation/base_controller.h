#pragma once

#include "engine/animation/animator_controller.h"

namespace entities {

inline constexpr const char* BaseControllerName = "MC_Controller";

/// A copy of the controller among the built-in resources. Throws when there is none of that name, or it is something
/// else. Content needn't bring "MC_Controller"; the client's own has only placeholders:
///
///     layer 0   "Default", mirrored by the parameter "Mirror"; "State1" forward, "State2" backward, "State3" and
///               "State4" the same mirrored
///     layer 1   "BottomState1" to "BottomState4" likewise; it moves only bones named after legs and feet
engine::AssetRef<engine::AnimatorController> InstantiateController(const std::string& name);

}   // namespace entities
