#pragma once

#include "client/lua/script_registry.h"

namespace entities {

/// Adds this folder's classes and functions to what scripts see.
void DescribeEntities(client::ScriptRegistry& r);

}   // namespace entities
