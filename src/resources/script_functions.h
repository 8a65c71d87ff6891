#pragma once

#include "script/script_registry.h"

// This folder's functions of GameUtil, by subject.
namespace resources {

/// Loading, the loader's settings, the caches and their logs.
void DescribeLoadingFunctions(script::FunctionTable& gameUtil);
/// Files, and meshes put together of others.
void DescribeContentFunctions(script::FunctionTable& gameUtil);
/// Memory and the object table.
void DescribeMemoryFunctions(script::FunctionTable& gameUtil);

}   // namespace resources
