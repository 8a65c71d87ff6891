#pragma once

#include "skills/authoring/sandbox/records.h"

#include <map>

namespace skills::sandbox {

/// The design tables: records by class and id. They are empty until AddRecords fills them.
class SkillPlayDataMgr
{
public:
    static void Describe(ClassRecord<SkillPlayDataMgr>& c);

    using Table = std::map<int, std::shared_ptr<SkillDataBase>>;

    /// Where designers keep a table.
    struct ExcelData
    {
        std::string Path;
        const ClassInfo* DataType;
        int SheetIndex;
    };

    static SkillPlayDataMgr& Instance();

    /// Sets up the tables, once.
    void Load();
    /// The place for a reader of workbooks. The client has none: the table stays as it is.
    void LoadExcel(const std::string& /*path*/, const ClassInfo& /*kind*/, int /*sheet*/, Table& /*table*/) {}
    /// Enters a JSON array of records of the class `kind`, in place of those with the same ids. Throws, and enters nothing,
    /// for a class without a table or a text that is no such array.
    void AddRecords(std::string_view kind, std::string_view json);

    /// Null when there is none.
    template <class T>
    std::shared_ptr<T> GetSkillData(int id) const
    {
        return std::static_pointer_cast<T>(Find(&ClassOf<T>(), id));
    }
    /// By ascending id; none for a class without a table.
    template <class T>
    std::optional<std::vector<std::shared_ptr<T>>> GetAllSkillDatas() const
    {
        const auto table = m_skillDatas.find(&ClassOf<T>());
        if (table == m_skillDatas.end())
            return {};
        std::vector<std::shared_ptr<T>> records;
        for (const auto& [id, record] : table->second)
            records.push_back(std::static_pointer_cast<T>(record));
        return records;
    }

private:
    SkillPlayDataMgr();

    std::shared_ptr<SkillDataBase> Find(const ClassInfo* kind, int id) const;

    bool m_readExcel = false;
    std::map<const ClassInfo*, Table> m_skillDatas;
    std::vector<ExcelData> m_excelDatas;
};

}   // namespace skills::sandbox
