#pragma once

#include "client/lua/script_registry.h"

namespace proto {

/// Adds the messages and records that scripts see.
void DescribeProto(client::ScriptRegistry& r);

}   // namespace proto
