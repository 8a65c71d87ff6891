#pragma once

#include "script/script_registry.h"

namespace startup {

/// Adds this folder's functions to what scripts see.
void DescribeStartup(script::ScriptRegistry& r);

/// Stops all updates and downloads of this folder and waits for their threads: for the end of the program, and
/// before its files are deleted.
void ReleaseUpdates();

}   // namespace startup
