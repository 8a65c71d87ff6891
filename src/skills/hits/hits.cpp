/*
 * Makes the hit code of this folder available to scripts through DescribeHits. Classes list their
 * own members in their Describe; free functions go into the table GameUtil. The functions in the
 * unnamed namespace only adapt the flat arguments of scripts to SkillRange and ECUtility.
 */
#include "skills/hits/hits.h"

#include "entities/collision/custom_collider_component.h"
#include "foundation/movement/ec_utility.h"
#include "script/known_object.h"
#include "skills/hits/hit_effects.h"
#include "skills/hits/hit_placement.h"
#include "skills/hits/skill_range.h"

namespace skills {

namespace {

bool PointInRange(const Vector3& caster, const Vector3& direction, const Vector3& target, float offsetAngle,
                  float offsetX, float offsetZ, float a, float b, EAreaType rangeType, float targetRadius)
{
    // Scripts pass the offset as two numbers; its height is fixed at 0.
    const SkillRange range{rangeType, a, b, caster, direction, {offsetX, 0, offsetZ}, offsetAngle};
    return range.Holds(target, targetRadius);
}

bool QueryCollideWithTargetInRange(entities::CustomColliderComponent& self, entities::CustomColliderComponent& target,
                                   float queryRadius)
{
    return foundation::ECUtility::QueryCollideWithTargetInRange(self.Transform(), target.Transform(), target,
                                                                queryRadius);
}

/// (points, object): only checks its arguments.
void SelectorGizmosDebug(Arguments& in, Results&)
{
    script::KnownObject<GameObject>(in, 2);
}

}   // namespace

void DescribeHits(script::ScriptRegistry& r)
{
    // Scripts need both, as RangeHelper's FLT3TransformMat takes an RMATRIX.
    r.Class<RangeHelper::RMATRIX>().Class<RangeHelper>();
    // ParticleTemplate describes no members, so scripts play hits through BehitFxEmitor.
    r.Class<ParticleTemplate>().Class<BehitFxEmitor>();
    // The type list of PointInRange follows its ten parameters in order, with the area type given
    // as a float, so a change to the signature must be made in the list too. The quoted messages
    // belong to the argument checks and name the function differently from its entry.
    r.Table("GameUtil")
        .Function("PointInRange", PointInRange,
                  {"vector3", "vector3", "vector3", "float", "float", "float", "float", "float", "float", "float"})
        .Function("QueryCollideWithTargetInRange", QueryCollideWithTargetInRange)
        .Function("SelectorGizmosDebug", SelectorGizmosDebug,
                  {{"table", "SetSelectorGizmos: param 1 must be table"},
                   {"userdata", "SetSelectorGizmos: param 2 must be usredata"}})
        .Function("CalcBeHitFxWorldDirLineWithRandom", CalcBeHitFxWorldDirLineWithRandom)
        .Function("CalcBeHitBoxSurroundWorldPos", CalcBeHitBoxSurroundWorldPos)
        .Function("CalcAngleFromForward", CalcAngleFromForward);
}

}   // namespace skills
