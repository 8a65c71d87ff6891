#pragma once

#include "script/script_registry.h"

namespace world {

/// Props, trees and grass, with "SetZFSeeker".
void DescribeInstancing(script::ScriptRegistry& r);

}   // namespace world
