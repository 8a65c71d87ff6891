#pragma once

#include "script/script_registry.h"

namespace ui {

/// The components that do one small job for an authored panel.
void DescribeSmallWidgets(script::ScriptRegistry& r);

}   // namespace ui
