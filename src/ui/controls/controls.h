#pragma once

#include "script/script_registry.h"

namespace ui {

/// Joysticks, map touch, lists and layout helpers.
void DescribeControls(script::ScriptRegistry& r);

}   // namespace ui
