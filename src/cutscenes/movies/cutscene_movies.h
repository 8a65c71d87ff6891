#pragma once

#include "script/script_registry.h"

namespace cutscenes {

/// The movie components, and "PlayMovie" of `GameUtil`.
void DescribeCutsceneMovies(script::ScriptRegistry& r);

}   // namespace cutscenes
