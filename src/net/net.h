#pragma once

#include "client/lua/script_registry.h"

namespace net {

/// Adds this folder's classes and functions to what scripts see.
void DescribeNet(client::ScriptRegistry& r);

}   // namespace net
