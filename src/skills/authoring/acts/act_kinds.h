#pragma once

#include "script/script_registry.h"
#include "skills/authoring/skill_act_component.h"

namespace skills {

/// A kind of act. A new one needs its number, a record, an act, and a line in act_kinds.cpp.
struct ActKind
{
    SkillActType type;
    const ClassInfo& recordClass;
    SkillActRecord (*newRecord)();
    /// `record` must be of this kind.
    std::shared_ptr<SkillActComponent> (*newAct)(const SkillActRecord& record, const Actor& actor);
    void (*describeRecord)(script::ScriptRegistry& r);
};

/// Null for a number that no kind has.
const ActKind* FindActKind(SkillActType type);

void DescribeActs(script::ScriptRegistry& r);

}   // namespace skills
