#pragma once

#include "script/script_registry.h"

namespace effects {

/// The little components of templates.
void DescribeSmallEffects(script::ScriptRegistry& r);

}   // namespace effects
