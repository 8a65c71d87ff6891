#pragma once

#include "engine/core/classes/class_info.h"

namespace engine {

/// Describes this module's classes, and has every frame make the assets that were read and do the sweeps asked for.
void DescribeAssets(Registry& registry);

}   // namespace engine
