#pragma once

#include "engine/core/classes/class_info.h"

namespace engine {

/// Describes the classes of this module.
void DescribeCore(Registry& registry);

}   // namespace engine
