#pragma once

#include "script/script_registry.h"

namespace skills {

/// Adds bullets, flying effects, beams, lines and the death slide, and their functions of GameUtil, to what scripts see.
void DescribeFlight(script::ScriptRegistry& r);

}   // namespace skills
