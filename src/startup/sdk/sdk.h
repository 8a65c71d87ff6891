#pragma once

#include "script/script_registry.h"

namespace startup {

/// Adds the SDK bridges to what scripts see. `UtilsForLua` must be described already.
void DescribeSdkBridges(script::ScriptRegistry& r);

}   // namespace startup
