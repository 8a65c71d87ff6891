/*
 * Turns beats and face presets into Lua files and back, by way of JSON and a Lua conversion
 * script. An export or import builds its path with ConfigFile and goes through the templates of
 * PlotHelper, which come back here to Export2LuaFromJsonStr or ImportLua2JsonStr. Both call
 * Convert, which opens a Lua state, lets SetLuaEnvironment load the script and calls one of its
 * global functions with string arguments. The state is closed when Convert returns, so no Lua
 * value carries over to the next conversion.
 */
#include "cutscenes/plot/plot_helper.h"
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"

#include <lua.hpp>

#include <filesystem>

namespace cutscenes {

namespace {

constexpr const char *ExportFunction = "plotDataExport", *ImportFunction = "plotDataImport";

// `folder` must end with a slash, since nothing is put between the parts: ".../plot_config/" and
// "12" give ".../plot_config/12.lua". The name is checked first, so a refused one throws before a
// path exists.
std::string ConfigFile(const std::string& folder, const std::string& name)
{
    if (!IsSafePath(name))
        throw std::invalid_argument("plot files: a name inside the folder expected, found " + name);
    return folder + name + ".lua";
}

// A missing folder gives an empty list. Just the stem is kept, so "a/12.lua" and "b/12.lua" both
// yield "12".
std::vector<std::string> ConfigNames(const std::string& folder)
{
    std::vector<std::string> names;
    if (!Folder::Exists(folder))
        return names;
    for (const std::filesystem::path file : Folder::Files(folder, true)) {
        if (file.extension() == ".lua")
            names.push_back(file.stem().string());
    }
    return names;
}

// Copies the text, because Lua's pointer is good only while the value is on the stack. The
// explicit size keeps embedded zero bytes. A value that is neither string nor number gives an
// empty string.
std::string TextOnTop(lua_State* L)
{
    std::size_t size = 0;
    const char* text = lua_tolstring(L, -1, &size);
    return text ? std::string(text, size) : "";
}

/// Calls a function of the conversion script in a new state. Returns its result, or its error, which is logged.
std::string Convert(const std::string& function, std::initializer_list<std::string_view> arguments)
{
    const std::unique_ptr<lua_State, decltype(&lua_close)> state(luaL_newstate(), lua_close);
    lua_State* L = state.get();
    if (!L)
        throw std::bad_alloc();
    PlotHelper::SetLuaEnvironment(L);
    lua_pushstring(L, function.c_str());
    lua_rawget(L, LUA_GLOBALSINDEX);
    for (std::string_view argument : arguments)
        lua_pushlstring(L, argument.data(), argument.size());
    // On success the call leaves its one result on the stack, on failure the error message. Either
    // way one value is on top, and it is copied before the state closes.
    if (lua_pcall(L, static_cast<int>(arguments.size()), 1, 0) != 0)
        Log::Error(TextOnTop(L));
    return TextOnTop(L);
}

}   // namespace

std::string PlotHelper::GetLuaConfigExportPath()
{
    return AppFolders::Instance().data + "/../../Output/data/configlua/plot_config/";
}

std::string PlotHelper::GetFaceConfigExportPath()
{
    return AppFolders::Instance().data + "/../../Output/data/configlua/face_config/";
}

std::string PlotHelper::GetExcelConfigPath()
{
    return AppFolders::Instance().data + "/../../../tools/ResConvert/Excel/";
}

std::vector<std::string> PlotHelper::GetAllLuaConfig()
{
    return ConfigNames(GetLuaConfigExportPath());
}

std::vector<std::string> PlotHelper::GetAllFaceConfig()
{
    return ConfigNames(GetFaceConfigExportPath());
}

void PlotHelper::ExportPlotData(PlotData& record)
{
    Export2Lua(record, ConfigFile(GetLuaConfigExportPath(), std::to_string(record.id)), ExportFunction);
}

void PlotHelper::ExportPlayerFaceData(PlayerFaceData& record, const std::string& name)
{
    Export2Lua(record, ConfigFile(GetFaceConfigExportPath(), name), ExportFunction);
}

PlotData PlotHelper::ImportPlotData(const std::string& name)
{
    return ImportLua<PlotData>(ConfigFile(GetLuaConfigExportPath(), name), ImportFunction);
}

PlayerFaceData PlotHelper::ImportPlayerFaceData(const std::string& name)
{
    return ImportLua<PlayerFaceData>(ConfigFile(GetFaceConfigExportPath(), name), ImportFunction);
}

void PlotHelper::Export2LuaFromJsonStr(const std::string& json, const std::string& path, const std::string& function)
{
    Log::Message("导出Json格式:" + json);
    // The script takes the JSON first and the path second. Its result is dropped, so a failed
    // export shows up only in the log.
    Convert(function, {json, path});
}

std::string PlotHelper::ImportLua2JsonStr(const std::string& path, const std::string& function)
{
    std::string json = Convert(function, {path});
    Log::Message("读取的Json格式:" + json);
    return json;
}

void PlotHelper::SetLuaEnvironment(lua_State* L)
{
    luaL_openlibs(L);
    // The stack holds the package table, then its path, then the new suffix. The concatenation
    // joins the upper two, so existing search paths are kept and come first.
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "path");
    lua_pushstring(L, ";./Assets/Tools/PlotEditor/Script/Lua/?.lua");
    lua_concat(L, 2);
    lua_setfield(L, -2, "path");
    lua_pop(L, 1);

    const std::string script = AppFolders::Instance().data + "/Tools/PlotEditor/Script/Lua/plotDataConvert.lua";
    if (luaL_loadfile(L, script.c_str()) != 0 || lua_pcall(L, 0, 0, 0) != 0) {
        Log::Error(TextOnTop(L));
        lua_pop(L, 1);
        return;
    }
    // This runs after the script has loaded, so what the script prints while loading doesn't pass
    // through the function below. The raw write skips any metatable the script has set on its
    // globals.
    lua_pushstring(L, "print");
    lua_pushcfunction(L, print);
    lua_rawset(L, LUA_GLOBALSINDEX);
}

int PlotHelper::print(lua_State* L)
{
    std::string line = "LUA:";
    // The count is taken once, before the loop pushes values of its own. Each round leaves exactly
    // one value, a text or an error, which the pop removes. print(1, "a") logs "LUA:1", a tab and
    // "a".
    for (int i = 1, count = lua_gettop(L); i <= count; ++i) {
        lua_pushstring(L, "tostring");
        lua_rawget(L, LUA_GLOBALSINDEX);
        lua_pushvalue(L, i);
        if (lua_pcall(L, 1, 1, 0) == 0 && lua_isstring(L, -1))
            line += (i > 1 ? "\t" : "") + TextOnTop(L);
        else
            Log::Error("lua print return null....  *******************************");
        lua_pop(L, 1);
    }
    Log::Message(line);
    return 0;
}

}   // namespace cutscenes
