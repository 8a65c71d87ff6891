#pragma once

#include "script/script_registry.h"

namespace startup {

/// The components of the update's templates.
void DescribeUpdateScreens(script::ScriptRegistry& r);

}   // namespace startup
