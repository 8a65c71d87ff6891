/*
 * Declares the call that registers the effect classes for scripts.
 */
#pragma once

#include "script/script_registry.h"

namespace effects {

void DescribeEffects(script::ScriptRegistry& r);

}   // namespace effects
