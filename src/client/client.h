#pragma once

#include "script/script_registry.h"

namespace client {

using namespace script;

class EntryPoint;

/// Adds this folder's classes and functions to what scripts see.
void DescribeClient(ScriptRegistry& r);
// Parts of it.
void DescribeSystemFunctions(ScriptRegistry& r);
void DescribeHttpFunctions(ScriptRegistry& r);

/// Returns once all downloads that have arrived are in their files: for the end of the program.
void FinishDownloads();

/// The start-up object, for functions that have nothing to work on without it: raises after a release-all.
EntryPoint& StartObject();

/// The table of host functions that scripts call with a dot.
struct GameLuaInterface
{
    /// Makes the table, or binds its names again and leaves what scripts added.
    static void Register(lua_State* L) { ScriptRegistry::Instance().RegisterTable(L, "GameUtil"); }
};

}   // namespace client
