#pragma once

#include "script/script_registry.h"

namespace effects {

/// The cameras' image effects.
void DescribeImageEffects(script::ScriptRegistry& r);
/// Adds the functions that set up post-processing and colour grading to `UtilsForLua`, which is described already.
void DescribePostFunctions(script::ScriptRegistry& r);

}   // namespace effects
