/*
 * Declares the hook that registers the input classes for scripts.
 */
#pragma once

#include "script/script_registry.h"

namespace entities {

void DescribeEntityInput(script::ScriptRegistry& r);

}   // namespace entities
