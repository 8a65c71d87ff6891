#include "skills/skills.h"

#include "skills/animation_data.h"
#include "skills/motions/curve_charge.h"
#include "skills/motions/fly_to_target.h"
#include "skills/motions/jump_motion.h"
#include "skills/motions/motor.h"

namespace skills {

void DescribeSkills(script::ScriptRegistry& r)
{
    r.Class<CurveAnimationData>().Class<AnimationData>();
    r.Class<Motor>().Class<LinearMotor>().Class<FlyToTarget>().Class<JumpMotion>().Class<CurveChargeComponent>();
}

}   // namespace skills
