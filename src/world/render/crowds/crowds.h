#pragma once

#include "script/script_registry.h"

namespace world {

/// Figures with baked animations, and "ReleaseInstanceResource".
void DescribeCrowds(script::ScriptRegistry& r);

}   // namespace world
