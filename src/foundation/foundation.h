#pragma once

#include "client/lua/script_registry.h"

namespace foundation {

/// Adds this folder's classes to what scripts see.
void DescribeFoundation(client::ScriptRegistry& r);

}   // namespace foundation
