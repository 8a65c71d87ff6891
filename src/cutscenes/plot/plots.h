#pragma once

#include "script/script_registry.h"

namespace cutscenes {

void DescribePlots(script::ScriptRegistry& r);

}   // namespace cutscenes
