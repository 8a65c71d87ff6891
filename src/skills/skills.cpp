/*
 * Registers the skill classes with the script registry, some directly and some through the
 * functions for hits, flight, cool-downs, warnings and authoring. They all add to the one registry
 * that the caller passes in, and nothing is kept here between calls.
 */
#include "skills/skills.h"

#include "skills/animation_data.h"
#include "skills/authoring/authoring.h"
#include "skills/cool_downs.h"
#include "skills/flight/flight.h"
#include "skills/hits/hits.h"
#include "skills/motions/curve_charge.h"
#include "skills/motions/fly_to_target.h"
#include "skills/motions/jump_motion.h"
#include "skills/motions/motor.h"
#include "skills/tables/ec_skill_manager.h"
#include "skills/warnings/warnings.h"

namespace skills {

void DescribeSkills(script::ScriptRegistry& r)
{
    r.Class<CurveAnimationData>().Class<AnimationData>();
    DescribeHits(r);
    DescribeFlight(r);
    DescribeCoolDowns(r);
    // LinearMotor names Motor as its parent, and Motor is registered ahead of it.
    r.Class<Motor>().Class<LinearMotor>().Class<FlyToTarget>().Class<JumpMotion>().Class<CurveChargeComponent>();
    r.Class<ECPerform>().Class<ECSkillMoveJumpInfo>().Class<ECSkill>().Class<ECSkillGfx>().Class<ECSubObjSkill>();
    r.Class<ECSkillManager>();
    DescribeWarnings(r);
    DescribeAuthoring(r);
}

}   // namespace skills
