#pragma once

#include "script/script_registry.h"

namespace ui {

/// The roots, and what carries events to scripts.
void DescribeRouting(script::ScriptRegistry& r);

}   // namespace ui
