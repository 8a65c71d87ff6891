/*
 * Declares the call that adds the face classes to a script registry.
 */
#pragma once

#include "script/script_registry.h"

namespace cutscenes {

void DescribeFaces(script::ScriptRegistry& r);

}   // namespace cutscenes
