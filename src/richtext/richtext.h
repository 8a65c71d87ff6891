#pragma once

#include "script/script_registry.h"

namespace richtext {

/// Adds this folder's classes and functions to what scripts see.
void DescribeRichText(script::ScriptRegistry& r);

}   // namespace richtext
