#pragma once

#include "script/script_registry.h"

namespace net {

/// Adds this folder's classes and functions to what scripts see.
void DescribeNet(script::ScriptRegistry& r);

}   // namespace net
