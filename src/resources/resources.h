#pragma once

#include "client/lua/script_registry.h"

namespace resources {

/// Adds this folder's classes and functions to what scripts see.
void DescribeResources(client::ScriptRegistry& r);

}   // namespace resources
