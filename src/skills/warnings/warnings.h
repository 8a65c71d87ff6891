#pragma once

#include "script/script_registry.h"

namespace skills {

/// The components that show where a skill will land.
void DescribeWarnings(script::ScriptRegistry& r);

}   // namespace skills
