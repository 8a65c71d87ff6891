/*
 * Lets scripts trim the heap, read its use and examine the table of engine objects that Lua holds.
 * The two reports work alike: they count objects by a text, either class name or trace, sort the
 * counts and save them as a numbered file in the assets folder.
 */
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/files/file.h"
#include "resources/script_functions.h"
#include "script/entry_point_settings.h"
#include "script/lua_static.h"

#include <algorithm>
#include <map>

namespace resources {

using namespace script;

namespace {

struct TypeNameCount
{
    std::string name;
    int count;
};

std::vector<TypeNameCount> CommonestFirst(const std::map<std::string, int>& counts)
{
    std::vector<TypeNameCount> lines;
    for (const auto& [name, count] : counts)
        lines.push_back({name, count});
    // The map yields names in alphabetical order and a stable sort keeps that order among equal
    // counts: a 1, b 3, c 3 becomes b 3, c 3, a 1.
    std::ranges::stable_sort(lines, std::greater(), &TypeNameCount::count);
    return lines;
}

void SaveReport(const std::string& prefix, int& sequenceNumber, const std::string& text)
{
    // Each report passes its own counter, which starts at 0 with the program: typecount_0.txt,
    // then typecount_1.txt. The counter rises only after the write, so a write that throws doesn't
    // use up a number.
    const std::string name = prefix + std::to_string(sequenceNumber) + ".txt";
    File::Write(EntryPointSettings::AssetsPath + "/" + name, text);
    Log::Warning("save to " + name);
    ++sequenceNumber;
}

void PrintObjMapTypesInfo()
{
    std::map<std::string, int> counts;
    for (const LuaStatic::Box* box : LuaStatic::All()) {
        if (box)
            ++counts[box->object.Class()->Name()];
    }
    std::string text = "Total obj count: " + std::to_string(LuaStatic::GetObjectCount()) + "\n";
    for (const TypeNameCount& line : CommonestFirst(counts))
        text += "Type: " + line.name + ", count: " + std::to_string(line.count) + "\n";
    static int ObjMapTypesInfoCount = 0;
    SaveReport("typecount_", ObjMapTypesInfoCount, text);
}

void PrintObjTraceInfo()
{
    std::map<std::string, int> counts;
    // Objects with the same trace text fall together, so a large count points to one place that
    // creates many.
    for (const auto& [object, trace] : LuaStatic::objtracemap)
        ++counts[trace];
    std::string text = "Total Obj Count: " + std::to_string(LuaStatic::objtracemap.size()) + "\n\n\n";
    for (const TypeNameCount& line : CommonestFirst(counts))
        text += line.name + "\nthis Trace Count: " + std::to_string(line.count) + "\n\n";
    static int printCount = 0;
    SaveReport("objtracecount_", printCount, text);
}

void ClearDirtyObjects()
{
    for (LuaStatic::Box* box : LuaStatic::All()) {
        // Passes over empty slots and removes the boxes whose object reference has become empty.
        if (box && !box->object)
            LuaStatic::RemoveGameObject(*box);
    }
}

}   // namespace

void DescribeMemoryFunctions(FunctionTable& gameUtil)
{
    gameUtil.Function("GC", TrimHeap)
        .Function("GetVeroTotalMemory", UsedHeap)
        .Function("GetUsedHeap", UsedHeap)
        .Function("GetObjMapCount", &LuaStatic::GetObjectCount)
        .Function("PrintObjMapTypesInfo", PrintObjMapTypesInfo)
        .Function("PrintObjTraceInfo", PrintObjTraceInfo)
        .Function("ClearDirtyObjects", ClearDirtyObjects);
}

}   // namespace resources
