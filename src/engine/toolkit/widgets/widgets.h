#pragma once

#include "engine/core/classes/class_record.h"

namespace engine {

/// Describes roots, panels, widgets, atlases and fonts, and adds their work to the Layout phase.
void DescribeWidgets(Registry& registry);

}   // namespace engine
