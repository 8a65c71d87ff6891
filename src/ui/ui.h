#pragma once

#include "script/script_registry.h"

namespace ui {

/// Adds this folder's classes and functions to what scripts see.
void DescribeUi(script::ScriptRegistry& r);

}   // namespace ui
