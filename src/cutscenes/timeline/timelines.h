#pragma once

#include "script/script_registry.h"

namespace cutscenes {

void DescribeTimelines(script::ScriptRegistry& r);

}   // namespace cutscenes
