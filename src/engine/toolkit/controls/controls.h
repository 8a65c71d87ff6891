#pragma once

#include "engine/core/classes/class_info.h"

namespace engine {

/// Describes the event camera, the controls and the tweens that they use, and adds the events to the frame.
void DescribeToolkitControls(Registry& registry);

}   // namespace engine
