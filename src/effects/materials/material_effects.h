#pragma once

#include "script/script_registry.h"

namespace effects {

/// The classes of materials/, small/ and environment/.
void DescribeMaterialEffects(script::ScriptRegistry& r);

}   // namespace effects
