/*
 * Registers the authoring classes with the script registry: timelines and events, then the acts,
 * the preview scene and the sandbox. SkillActComponent comes ahead of the acts, since
 * PlaceholderAct, for one, names it as its parent.
 */
#include "skills/authoring/authoring.h"

#include "skills/authoring/acts/act_kinds.h"
#include "skills/authoring/preview_scene.h"
#include "skills/authoring/sandbox/sandbox.h"
#include "skills/authoring/skill_act_entity.h"
#include "skills/authoring/skill_helper.h"

namespace skills {

void DescribeAuthoring(script::ScriptRegistry& r)
{
    r.Class<SkillActDataBase>().Class<SkillActEntityData>().Class<SkillActComponent>().Class<SkillActEntity>();
    r.Class<SkillActEventBase>().Class<SkillActPauseEvent>().Class<SkillHelper>();
    DescribeActs(r);
    r.Class<PlayerEntity>().Class<PlayerMgr>().Class<SkillEditorScene>().Class<PlayerCamController>();
    r.Class<PreviewJoysticks>().Class<PlayerMove>().Class<SkillMoveData>();
    sandbox::DescribeSandbox(r);
}

}   // namespace skills
