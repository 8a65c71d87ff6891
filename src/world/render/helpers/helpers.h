/*
 * Declares the one call that makes the scenery helpers known to scripts.
 */
#pragma once

#include "script/script_registry.h"

namespace world {

void DescribeSceneryHelpers(script::ScriptRegistry& r);

}   // namespace world
