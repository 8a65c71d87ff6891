#pragma once

#include "script/script_registry.h"

namespace ui {

/// Adds the floating texts and the name plates, and their functions of GameUtil, to what scripts see.
void DescribeFloatingTexts(script::ScriptRegistry& r);

}   // namespace ui
