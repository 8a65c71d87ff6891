#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

/// Describes the toolkit's classes and adds its parts to the frame.
void DescribeToolkit(Registry& registry);

}   // namespace engine
