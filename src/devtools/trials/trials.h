#pragma once

#include "script/script_registry.h"

namespace devtools {

/// The components of test scenes. One that lacks what it expects does nothing, or logs that once.
void DescribeTrials(script::ScriptRegistry& r);

}   // namespace devtools
