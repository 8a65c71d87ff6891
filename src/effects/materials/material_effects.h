#pragma once

#include "script/script_registry.h"

namespace effects {

/// The looks of characters.
void DescribeMaterialEffects(script::ScriptRegistry& r);

}   // namespace effects
