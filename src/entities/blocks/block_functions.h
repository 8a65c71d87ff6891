/*
 * Declares what registers the block classes and physics setters for scripts.
 */
#pragma once

#include "script/script_registry.h"

namespace entities {

void DescribeBlocks(script::ScriptRegistry& r);

}   // namespace entities
