#pragma once

#include "script/script_registry.h"

namespace ui {

/// Buttons, toggles, images and their animations.
void DescribeWidgets(script::ScriptRegistry& r);

}   // namespace ui
