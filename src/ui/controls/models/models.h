#pragma once

#include "script/script_registry.h"

namespace ui {

/// 3D objects in panels, and the developers' tools for them.
void DescribeModels(script::ScriptRegistry& r);

}   // namespace ui
