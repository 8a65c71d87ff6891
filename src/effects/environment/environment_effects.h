#pragma once

#include "script/script_registry.h"

namespace effects {

/// A map's sky, shadows and lightmap sets.
void DescribeEnvironmentEffects(script::ScriptRegistry& r);

}   // namespace effects
