#pragma once

#include "script/script_registry.h"

namespace ui {

/// Joysticks, map touch, lists, layout helpers, and the game's own widgets of the toolkit (`toolkit/`).
void DescribeControls(script::ScriptRegistry& r);

}   // namespace ui
