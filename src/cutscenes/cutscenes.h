/*
 * Declares the one call that registers the cutscene classes for scripts.
 */
#pragma once

#include "script/script_registry.h"

namespace cutscenes {

void DescribeCutscenes(script::ScriptRegistry& r);

}   // namespace cutscenes
