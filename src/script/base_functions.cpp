#include "script/base_functions.h"

#include "engine/core/log.h"
#include "native/file_packages.h"
#include "script/entry_point_settings.h"
#include "script/lua_static.h"
#include "script/script_registry.h"

#include <algorithm>
#include <memory>

namespace script {

namespace {

/// The arguments as the scripts' `tostring` gives them, joined by tabs. `function` is whom a failure is told for.
std::string JoinArguments(lua_State* L, std::string_view function)
{
    std::string joined;   // never shared: a __tostring may print
    int count = lua_gettop(L);
    for (int i = 1; i <= count; ++i) {
        if (i > 1)
            joined += '\t';
        lua_getglobal(L, "tostring");
        lua_pushvalue(L, i);
        lua_call(L, 1, 1);
        if (auto text = Read<std::optional<std::string_view>>(L, -1))
            joined += *text;
        else
            Log::Error(std::string("lua ").append(function) + " return null....  *******************************");
        lua_pop(L, 1);
    }
    return joined;
}

/// "LUA:", with the place of the call when the settings ask for it.
std::string PrintPrefix(lua_State* L)
{
    lua_Debug caller;
    if (!EntryPointSettings::LogLuaSrcInfo || !lua_getstack(L, 1, &caller))
        return "LUA:";
    lua_getinfo(L, "Sl", &caller);
    return std::string("LUA:[") + caller.short_src + "##@Line:" + std::to_string(caller.currentline) + "]:";
}

void PrintAs(LogKind kind, lua_State* L, std::string_view function)
{
    const bool isHeard = kind == LogKind::Message && !Printed().IsEmpty();
    if (!EntryPointSettings::EnableLuaPrint && !isHeard)
        return;
    const std::string text = JoinArguments(L, function);
    if (isHeard)
        Printed()(text);
    if (EntryPointSettings::EnableLuaPrint)
        Log::Write(kind, PrintPrefix(L) + text);
}

int Print(lua_State* L)
{
    PrintAs(LogKind::Message, L, "print");
    return 0;
}

int Warn(lua_State* L)
{
    PrintAs(LogKind::Warning, L, "warn");
    return 0;
}

int LogWarn(lua_State* L)
{
    Log::Warning("LUA: " + JoinArguments(L, "warn"));
    return 0;
}

/// Reads a script through the file packages and pushes it compiled. False: what is pushed is the text of the error.
bool LoadScript(lua_State* L, const std::string& path, const std::string& chunkName, const char* reader)
{
    char* data = nullptr;
    int length = 0;
    bool isRead = native::exp_af_ReadFileAllBytes(path.data(), static_cast<int>(path.size()), &data, &length);
    std::unique_ptr<char, void (*)(void*)> file(data, native::exp_af_ReleaseFileBuffer);
    if (!isRead) {
        Push(L, reader + (" failed to read file with path: " + path));
        return false;
    }
    return luaL_loadbuffer(L, data, static_cast<std::size_t>(length), chunkName.c_str()) == 0;
}

/// Loads the file that argument 1 names.
bool LoadNamedFile(lua_State* L)
{
    std::string path = Read<std::string>(L, 1);
    return LoadScript(L, path, "@" + path, "loadfileFromAssetsPath");
}

int LoadFile(lua_State* L)
{
    if (LoadNamedFile(L))
        return 1;
    lua_pushnil(L);
    lua_insert(L, -2);
    return 2;
}

int DoFile(lua_State* L)
{
    if (lua_gettop(L) == 0)
        throw CheckError("1 param expected, got 0");
    if (!LoadNamedFile(L))
        throw CheckError(Read<std::string>(L, -1));
    lua_replace(L, 1);
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    return lua_gettop(L);
}

/// What isn't found or doesn't compile answers with a text, which `require` puts into its error.
int LoadModule(lua_State* L)
{
    std::string file = Read<std::string>(L, 1);
    std::replace(file.begin(), file.end(), '.', '/');
    file += ".lua";
    LoadScript(L, LuaStatic::BaseDir + "/" + file, "@" + file, "loader");
    return 1;
}

/// What Debug.LogError and the like do: a value that is no text is not written.
void WriteText(LogKind kind, const char* prefix, std::optional<std::string_view> text)
{
    if (text)
        Log::Write(kind, std::string(prefix).append(*text));
}

}   // namespace

EventList<std::string_view>& Printed()
{
    static auto& printed = *new EventList<std::string_view>;
    return printed;
}

// The tables are never destroyed: scripts call their functions until the process has ended.

void SetBaseFunctions(lua_State* L)
{
    static const FunctionTable& functions = (new FunctionTable("_G"))
                                                ->Function("warn", Raw<Warn>)
                                                .Function("print", Raw<Print>)
                                                .Function("logWarn", Raw<LogWarn>)
                                                .Function("loadfile", Raw<LoadFile>)
                                                .Function("dofile", Raw<DoFile>);
    functions.SetFuncs(L);
}

void SetDebugFunctions(lua_State* L)
{
    using MaybeText = std::optional<std::string_view>;
    static const FunctionTable& functions =
        (new FunctionTable("Debug"))
            ->Function("GetObjectCount", LuaStatic::GetObjectCount)
            .Function("LogError", [](MaybeText text) { WriteText(LogKind::Error, "LuaError:", text); })
            .Function("LogWarning", [](MaybeText text) { WriteText(LogKind::Warning, "LuaWarning:", text); })
            .Function("LogInfo", [](MaybeText text) { WriteText(LogKind::Message, "[info] ", text); });
    functions.SetFuncs(L);
}

void AddModuleLoader(lua_State* L)
{
    static const Member& loader = *new Member(MakeFunction(Raw<LoadModule>));
    luaL_loadstring(L, "table.insert(package.loaders, 1, ...)");
    PushHostFunction(L, loader);
    lua_call(L, 1, 0);
}

}   // namespace script
