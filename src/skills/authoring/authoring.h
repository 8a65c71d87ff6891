#pragma once

#include "script/script_registry.h"

namespace skills {

/// Adds timelines, acts, the preview actor and the sandbox to what scripts and files see.
void DescribeAuthoring(script::ScriptRegistry& r);

}   // namespace skills
