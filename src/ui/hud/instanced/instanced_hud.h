#pragma once

#include "script/script_registry.h"

namespace ui {

/// HP bars, damage numbers and billboards, with their functions of GameUtil.
void DescribeInstancedHud(script::ScriptRegistry& r);

}   // namespace ui
