#pragma once

#include "skills/tables/skill_records.h"

#include <unordered_map>

namespace skills {

class AttributeReader;

/// The skill tables, out of four XML files in "Configs/". Scripts make one, fill it with Init and keep it.
class ECSkillManager
{
public:
    static void Describe(ClassRecord<ECSkillManager>& c);

    /// Runs the three loads, up to the first that fails. Each load empties its own maps first, and fails with a warning
    /// at an id that is there already. It throws for a file that is missing or wrongly written. Either way, what was
    /// entered stays.
    bool Init();
    bool LoadSkillData();
    bool LoadSkillGfxData();
    bool LoadSubObjectSkillData();

    // Null, with a warning, for an unknown id.
    std::shared_ptr<ECSkill> GetSkill(int iSkillID) const;
    std::shared_ptr<ECPerform> GetPerform(int iPerfromID) const;
    std::shared_ptr<ECPerform> GetSubObjectPerform(int iPerfromID) const;
    // The same, but 0 means none and is no mistake.
    std::shared_ptr<ECSkillGfx> GetSkillGfx(int iGfxID) const;
    std::shared_ptr<ECSubObjSkill> GetSubObjectSkill(int id) const;

    bool HasSkillGfx(int iGfxID) const { return SkillGfxMap.contains(iGfxID); }

private:
    template <class T>
    using ById = std::unordered_map<int, std::shared_ptr<T>>;

    bool AddSkill(const AttributeReader& element);
    void AddPerform(ECSkill& skill, const AttributeReader& element);
    bool AddSkillGfx(const AttributeReader& element);
    bool AddSubObjectSkill(const AttributeReader& element);

    ById<ECSkill> SkillMap;
    ById<ECPerform> PerformMap;   // the first definition of an id counts
    ById<ECSkillGfx> SkillGfxMap;
    ById<ECSubObjSkill> SubObjectSkillMap;
    ById<ECPerform> SubObjectPerformMap;   // the last definition counts
};

}   // namespace skills
