#pragma once

#include "script/script_registry.h"

namespace skills {

/// Adds the range tests and hit effects, and their functions of GameUtil, to what scripts see.
void DescribeHits(script::ScriptRegistry& r);

}   // namespace skills
