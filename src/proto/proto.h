#pragma once

#include "script/script_registry.h"

namespace proto {

/// Adds the messages and records that scripts see.
void DescribeProto(script::ScriptRegistry& r);

}   // namespace proto
