#pragma once

#include "engine/core/classes/class_info.h"

namespace engine {

/// Describes the classes of this module and adds drawing to the frame.
void DescribeRender(Registry& registry);

}   // namespace engine
