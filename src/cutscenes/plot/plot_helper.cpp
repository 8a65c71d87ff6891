/*
 * Keeps the spreadsheet tables of the plot tools in memory and looks up rows, texts, resource
 * paths and characters in them. ReadExcelDataByConf stores rows under a sheet name,
 * GetExcelDataById searches them and caches what it finds, and the typed getters pick one column
 * of the result. The character list is built from three of these tables, so they have to be in
 * place first. Tables, cache and characters are static and thus shared by all callers.
 */
#include "cutscenes/plot/plot_helper.h"

#include "engine/core/log.h"
#include "engine/files/text.h"
#include "engine/files/text_pieces.h"

#include <algorithm>
#include <filesystem>

namespace cutscenes {

std::string PlotExcelData::GetValue(std::string_view name) const
{
    const auto found = std::ranges::find(values, name, &namevalue::name);
    return found == values.end() ? "" : found->value;
}

void PlotCharacterData::Describe(ClassRecord<PlotCharacterData>& c)
{
    c.Constructor<>();
    c.Field("monsterId", &PlotCharacterData::monsterId);
    c.Field("path", &PlotCharacterData::path);
    c.Field("name", &PlotCharacterData::name);
    c.Field("imageId", &PlotCharacterData::imageId);
    c.Method("ToString", &PlotCharacterData::ToString);
}

// The folder and extension of the path are dropped: id 12, "arts/wolf.prefab" and "Wolf" give
// "12,wolf,Wolf".
std::string PlotCharacterData::ToString() const
{
    return std::to_string(monsterId) + ',' + std::filesystem::path(path).stem().string() + ',' + name;
}

void PlotHelper::Describe(ClassRecord<PlotHelper>& c)
{
    c.Static("GetLuaConfigExportPath", GetLuaConfigExportPath);
    c.Static("GetFaceConfigExportPath", GetFaceConfigExportPath);
    c.Static("GetExcelConfigPath", GetExcelConfigPath);
    c.Static("GetAllLuaConfig", GetAllLuaConfig);
    c.Static("GetAllFaceConfig", GetAllFaceConfig);
    c.Static("ExportPlotData", ExportPlotData);
    c.Static("ExportPlayerFaceData", ExportPlayerFaceData);
    c.Static("ImportPlotData", ImportPlotData);
    c.Static("ImportPlayerFaceData", ImportPlayerFaceData);
    c.Static("ReadAllExcelData", ReadAllExcelData);
    c.Static("ReadExcelDataForPlot_Data", ReadExcelDataForPlot_Data);
    c.Static("ClearExcelCache", ClearExcelCache);
    c.Static("GetLanguageById", GetLanguageById);
    c.Static("GetAllPlotCharacterData", GetAllPlotCharacterData);
    c.Static("GetPlotCharacterDataById", GetPlotCharacterDataById);
}

void PlotHelper::ReadAllExcelData()
{
    ReadExcelDataByConf({"G-怪物总表.xls", "#monster_cfg", "id", "avatar", "show_name"});
    ReadExcelDataByConf({"Language.xls", "#language_cfg", "id", "text"});
    ReadExcelDataByConf({"ResPathConfig.xls", "#res_path_cfg", "id", "res_path"});
    // Has to come last: a character's path and name are looked up in the other two tables, and
    // those lookups are cached.
    ReadAllPlotCharacterData();
}

void PlotHelper::ReadExcelDataForPlot_Data()
{
    ReadExcelDataByConf({"Plot_Data.xls",
                         "#plot_data_cfg",
                         "id",
                         "type",
                         "next_plot",
                         "content_id",
                         "is_npc",
                         "show_id",
                         "stay_time",
                         "audiores_id",
                         "show_scale",
                         "insert_name",
                         "anim",
                         "anim_idle",
                         "show_location",
                         "speak_duration",
                         "face_eye_para",
                         "face_mouth_para",
                         "face_start_time",
                         "face_duration_time"});
}

void PlotHelper::ReadExcelDataByConf(const std::vector<std::string>& config)
{
    // The file, the sheet and the key's column are the least a configuration can hold. A shorter
    // one is logged and changes no table.
    if (config.size() < 3)
        return Log::Error("读取excel时配置错误");
    // The leading "#" isn't part of the key: "#monster_cfg" is stored as "monster_cfg", the form
    // the getters ask for. Rows already stored under that name are replaced as a whole, while rows
    // cached from them are served until ClearExcelCache.
    excelDatas[config[1].substr(config[1].starts_with('#') ? 1 : 0)] = ReadExcelData(config);
}

const PlotHelper::Rows& PlotHelper::GetExcelDatas(const std::string& sheet)
{
    if (const auto found = excelDatas.find(sheet); found != excelDatas.end())
        return found->second;
    Log::Error("没有加载表：" + sheet);
    // Static, because the caller receives a reference that must outlive this call.
    static const Rows none;
    return none;
}

const PlotExcelData& PlotHelper::GetExcelDataById(const std::string& sheet, const std::string& column,
                                                  const std::string& id, bool ignoreCase)
{
    const std::string key = sheet + column + id;
    // A hit skips GetExcelDatas, so a sheet that isn't loaded is logged for the first lookup of a
    // key and not for its repeats.
    if (const auto cached = cacheExcelDatas.find(key); cached != cacheExcelDatas.end())
        return cached->second;
    const Rows& rows = GetExcelDatas(sheet);
    const auto found = std::ranges::find_if(rows, [&](const PlotExcelData& row) {
        return ignoreCase ? EqualsIgnoringCase(row.GetValue(column), id) : row.GetValue(column) == id;
    });
    // The cache stores a copy of the row, or an empty row for a miss, in which GetValue finds no
    // column and returns an empty text. Map entries don't move when others are added, so the
    // returned reference holds until ClearExcelCache.
    return cacheExcelDatas[key] = found == rows.end() ? PlotExcelData() : *found;
}

std::string PlotHelper::GetLanguageById(int id)
{
    return GetExcelDataById("language_cfg", "id", std::to_string(id)).GetValue("text");
}

std::string PlotHelper::GetResPathByResId(const std::string& id)
{
    return GetExcelDataById("res_path_cfg", "id", id).GetValue("res_path");
}

// Starts from an empty list, so a second call doesn't double the characters; pointers handed out
// earlier keep their old records alive. A row with id "12", avatar "300" and show_name "45"
// becomes character 12, with the path of resource 300 and the text of language entry 45.
void PlotHelper::ReadAllPlotCharacterData()
{
    allCharacters.clear();
    for (const PlotExcelData& row : GetExcelDatas("monster_cfg")) {
        // A missing column or a text that isn't a number counts as 0.
        auto number = [&](const char* column) { return ParseInt(row.GetValue(column)).value_or(0); };
        allCharacters.push_back(std::make_shared<PlotCharacterData>(
            PlotCharacterData{number("id"), GetResPathByResId(row.GetValue("avatar")),
                              GetLanguageById(number("show_name")), number("show_image")}));
    }
}

std::shared_ptr<PlotCharacterData> PlotHelper::GetPlotCharacterDataById(int id)
{
    const auto found = std::ranges::find(allCharacters, id, &PlotCharacterData::monsterId);
    return found == allCharacters.end() ? nullptr : *found;
}

int PlotHelper::ResIdToSave(const EngineObject* object, const char* advice)
{
    const int id = GetResIdByObj(object);
    // An empty slot is normal and saves as 0 in silence. Only a resource that is present but has
    // no id is logged, and it is saved as 0 too.
    if (object && id == 0)
        Log::Error(advice + object->Name());
    return id;
}

}   // namespace cutscenes
