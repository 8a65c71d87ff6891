#pragma once

#include "cutscenes/faces/player_face.h"
#include "cutscenes/plot/plot_data.h"
#include "engine/assets/json.h"

struct lua_State;

namespace cutscenes {

/// A row of a spreadsheet.
struct PlotExcelData
{
    struct namevalue
    {
        std::string name;
        std::string value;
    };

    void AddValue(std::string name, std::string value) { values.push_back({std::move(name), std::move(value)}); }
    /// Of the first column of that name; empty when there is none.
    std::string GetValue(std::string_view name) const;

    std::vector<namevalue> values;
};

struct PlotCharacterData
{
    static void Describe(ClassRecord<PlotCharacterData>& c);

    /// "12,model,name"
    std::string ToString() const;

    int monsterId = 0;
    std::string path;   // of its model
    std::string name;
    int imageId = 0;
};

/// The files and tables of the plot tools. Beats and face presets are Lua files, which the tools' script
/// "plotDataConvert.lua" turns into JSON and back, in a Lua state of its own.
///
/// The client has no spreadsheet reader and loads no resource by its source's path: the tables are empty unless a tool
/// fills `excelDatas`, and no resource is found.
class PlotHelper
{
public:
    using Rows = std::vector<PlotExcelData>;

    static void Describe(ClassRecord<PlotHelper>& c);

    static constexpr const char* HOST_MODEL_PATH = "arts/avatar/prefab/player_man01_m.prefab";

    // Files. Folders end with a slash. A failed export is logged; a failed import throws, as does a name that leads out
    // of its folder.

    static std::string GetLuaConfigExportPath();
    static std::string GetFaceConfigExportPath();
    static std::string GetExcelConfigPath();
    /// Names without folder and extension, those in sub-folders included.
    static std::vector<std::string> GetAllLuaConfig();
    static std::vector<std::string> GetAllFaceConfig();

    /// Named by its id.
    static void ExportPlotData(PlotData& record);
    static void ExportPlayerFaceData(PlayerFaceData& record, const std::string& name);
    static PlotData ImportPlotData(const std::string& name);
    static PlayerFaceData ImportPlayerFaceData(const std::string& name);

    /// `function`: a global of the conversion script.
    template <class T>
    static void Export2Lua(T& record, const std::string& path, const std::string& function)
    {
        Export2LuaFromJsonStr(RecordToJson(record), path, function);
    }
    template <class T>
    static T ImportLua(const std::string& path, const std::string& function)
    {
        return RecordFromJson<T>(ImportLua2JsonStr(path, function));
    }
    static void Export2LuaFromJsonStr(const std::string& json, const std::string& path, const std::string& function);
    /// Returns the error's text when the script fails.
    static std::string ImportLua2JsonStr(const std::string& path, const std::string& function);

    /// Opens the libraries, runs the conversion script, and lets `print` write to the log.
    static void SetLuaEnvironment(lua_State* L);
    static int print(lua_State* L);

    // Tables.

    static void ReadAllExcelData();
    static void ReadExcelDataForPlot_Data();
    /// `config`: the file, "#" and the sheet, then the columns, the key's first.
    static void ReadExcelDataByConf(const std::vector<std::string>& config);
    static Rows ReadExcelData(const std::vector<std::string>& /*config*/) { return {}; }
    /// Logs a sheet that was never loaded.
    static const Rows& GetExcelDatas(const std::string& sheet);
    /// The first row with that value, else an empty one. Either is cached until ClearExcelCache.
    static const PlotExcelData& GetExcelDataById(const std::string& sheet, const std::string& column,
                                                 const std::string& id, bool ignoreCase = false);
    static void ClearExcelCache() { cacheExcelDatas.clear(); }

    static std::string GetLanguageById(int id);
    static std::string GetResPathByResId(const std::string& id);
    static std::string GetResPathByResId(int id) { return GetResPathByResId(std::to_string(id)); }

    static void ReadAllPlotCharacterData();
    static const std::vector<std::shared_ptr<PlotCharacterData>>& GetAllPlotCharacterData() { return allCharacters; }
    /// Null for an unknown id.
    static std::shared_ptr<PlotCharacterData> GetPlotCharacterDataById(int id);

    // Resources.

    static ObjectRef GetObjByResPath(const std::string& /*path*/) { return {}; }
    static ObjectRef GetObjByResId(int id) { return GetObjByResPath(GetResPathByResId(id)); }
    static int GetResIdByObj(const EngineObject* /*object*/) { return 0; }
    /// The same for saving: logs `advice` and the name of a resource that has no id.
    static int ResIdToSave(const EngineObject* object, const char* advice);
    static void DestroyGo(GameObject* obj) { Destroy(obj); }

    inline static std::map<std::string, Rows> excelDatas;   // by sheet

private:
    inline static std::map<std::string, PlotExcelData> cacheExcelDatas;
    inline static std::vector<std::shared_ptr<PlotCharacterData>> allCharacters;
};

}   // namespace cutscenes
