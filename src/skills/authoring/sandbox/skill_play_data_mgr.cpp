/*
 * Keeps one table of records for each class in a fixed list of workbooks, and finds a record by
 * class and id. The constructor lists the workbooks and then runs Load, which gives those classes
 * their empty tables; AddRecords later fills a table from JSON, and Find reads it. For a class
 * that Load didn't enter, AddRecords throws and Find gives null.
 */
#include "skills/authoring/sandbox/skill_play_data_mgr.h"

#include "engine/assets/json.h"
#include "engine/files/app_folders.h"

namespace skills::sandbox {

void SkillPlayDataMgr::Describe(ClassRecord<SkillPlayDataMgr>& c)
{
    c.StaticProperty("Instance", [] { return Permanent(Instance()); });
    c.Method("Load", &SkillPlayDataMgr::Load);
    c.Method("AddRecords", &SkillPlayDataMgr::AddRecords);
    c.Method("GetSkillData", [](SkillPlayDataMgr& self, std::string_view kind, int id) {
        return self.Find(Registry::Instance().Find(kind), id);
    });
}

SkillPlayDataMgr& SkillPlayDataMgr::Instance()
{
    // Made at the first call and not destroyed at exit, so references to it hold until the process
    // ends.
    static SkillPlayDataMgr& instance = *new SkillPlayDataMgr;
    return instance;
}

SkillPlayDataMgr::SkillPlayDataMgr()
{
    const std::string folder = AppFolders::Instance().data + "/../../../tools/ResConvert/Excel/";
    m_excelDatas = {
        {folder + "Skill.xls", &ClassOf<SkillData>(), 0},
        {folder + "Skill.xls", &ClassOf<PlayerSkillIdData>(), 1},
        {folder + "SkillCondition.xls", &ClassOf<SkillConditionData>(), 0},
        {folder + "Buff.xls", &ClassOf<SkillBuffData>(), 0},
        {folder + "技能召唤物.xls", &ClassOf<SkillSummonedData>(), 0},
        {folder + "G-怪物总表.xls", &ClassOf<SkillMonsterData>(), 0},
        {folder + "ResPathConfig.xls", &ClassOf<ResPathData>(), 0},
    };
    Load();
}

void SkillPlayDataMgr::Load()
{
    if (std::exchange(m_readExcel, true))
        return;
    // The index operator creates the empty table here, and AddRecords depends on that entry.
    for (const ExcelData& excel : m_excelDatas)
        LoadExcel(excel.Path, *excel.DataType, excel.SheetIndex, m_skillDatas[excel.DataType]);
}

void SkillPlayDataMgr::AddRecords(std::string_view kind, std::string_view json)
{
    const auto table = m_skillDatas.find(Registry::Instance().Find(kind));
    if (table == m_skillDatas.end())
        throw std::invalid_argument("AddRecords: there is no table of \"" + std::string(kind) + '"');
    const Value parsed = ParseJson(json);
    const auto* rows = std::get_if<Value::List>(&parsed.data);
    // An empty array passes this check and changes nothing.
    if (!rows || std::ranges::count(*rows, ValueKind::Record, &Value::Kind) != std::ssize(*rows))
        throw std::invalid_argument("AddRecords: an array of objects was expected for " + std::string(kind));

    const ClassInfo& type = *table->first;
    // Records gather here first, so that a throw at a later row leaves the table as it was. Of two
    // rows with the same id the later one stays.
    Table added;
    for (const Value& row : *rows) {
        const auto record = std::static_pointer_cast<SkillDataBase>(type.NewShared());
        SetFields(type, record.get(), row);
        type.AfterLoad(record.get());
        added[record->id] = record;
    }
    // Takes over the old records whose ids are not among the new ones: {1, 2} with {2, 3} added
    // gives the old 1 and the new 2 and 3.
    added.merge(table->second);
    table->second = std::move(added);
}

std::shared_ptr<SkillDataBase> SkillPlayDataMgr::Find(const ClassInfo* kind, int id) const
{
    const auto table = m_skillDatas.find(kind);
    if (table == m_skillDatas.end())
        return nullptr;
    const auto found = table->second.find(id);
    return found == table->second.end() ? nullptr : found->second;
}

}   // namespace skills::sandbox
