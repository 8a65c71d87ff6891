/*
 * Declares the one call that registers the sound classes with scripts.
 */
#pragma once

#include "script/script_registry.h"

namespace sound {

void DescribeSound(script::ScriptRegistry& r);

}   // namespace sound
