#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

/// Describes the module's classes and adds its part to the frame.
void DescribeParticles(Registry& registry);

}   // namespace engine
