/*
 * Registers the sandbox's records, state machine events, actors, managers, scene components and
 * two enumerations with the script registry, in one call.
 */
#include "skills/authoring/sandbox/sandbox.h"

#include "skills/authoring/sandbox/sandbox_controls.h"
#include "skills/authoring/sandbox/skill_play_data_mgr.h"
#include "skills/authoring/sandbox/skill_player_mgr.h"

namespace skills::sandbox {

void DescribeSandbox(script::ScriptRegistry& r)
{
    r.Class<SkillMoveData>().Class<SkillLogicData>().Class<SkillHitData>().Class<PlayerData>();
    // SkillDataBase::Clone looks up the class of a record's dynamic type and relies on finding it,
    // so a new record derived from SkillDataBase has to be added here as well.
    r.Class<SkillDataBase>().Class<SkillData>().Class<SkillConditionData>().Class<SkillBuffData>();
    r.Class<SkillSummonedData>().Class<SkillMonsterData>().Class<ResPathData>().Class<PlayerSkillIdData>();
    r.Class<FsmEvent>().Class<FsmMoveEvent>().Class<FsmSkillEvent>().Class<FsmBeAttackedEvent>().Class<FsmBuffEvent>();
    r.Class<SkillPlayerEntity>().Class<SkillPlayer>().Class<SkillPlayDataMgr>().Class<SkillPlayerMgr>();
    r.Class<SkillMove>().Class<SkillPlayScene>();
    r.Class<SkillJoysticks>().Class<SkillBtnPanel>().Class<SkillEventRelay>();
    r.Enumeration<FsmStateType>().Enumeration<BuffChangeType>();
}

}   // namespace skills::sandbox
