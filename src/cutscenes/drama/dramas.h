/*
 * Declares the call that registers the drama and event classes.
 */
#pragma once

#include "script/script_registry.h"

namespace cutscenes {

void DescribeDramas(script::ScriptRegistry& r);

}   // namespace cutscenes
