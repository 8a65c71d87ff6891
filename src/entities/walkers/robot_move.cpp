/*
 * Wanders between random places: Plan draws a walkable goal and gets a path to it, and Update
 * steps towards the second point of pathlist, dropping the first on arrival. With fewer than two
 * points left it plans again.
 */
#include "entities/walkers/robot_move.h"

#include "engine/maths/random.h"
#include "engine/physics/physics.h"
#include "entities/movement/motion.h"

namespace entities {

void RobotMove::Describe(ClassRecord<RobotMove>& c)
{
    c.Field("roadpoint", &RobotMove::roadpoint);
    c.Field("min", &RobotMove::min);
    c.Field("max", &RobotMove::max);
    c.Field("atpoint", &RobotMove::atpoint);
    c.Field("PathMap", &RobotMove::PathMap);
}

void RobotMove::Update(float)
{
    constexpr float arrival = 5.315837e-5f;
    if (pathlist.size() < 2)
        return Plan();
    // Height doesn't count, as StepTowards takes it from the collider below. The negated
    // comparison also sends a NaN distance there, where a position that isn't finite clears the
    // path.
    if (!(ECUtility::DistH(Transform().Position(), pathlist[1]).Length() < arrival))
        return StepTowards(pathlist[1]);
    atpoint = true;
    _endpos = pathlist[0];
    pathlist.erase(pathlist.begin());
}

void RobotMove::Plan()
{
    pathlist.clear();
    // Each walkable place with the same chance.
    const Vector3* goal = nullptr;
    int walkable = 0;
    for (const Vector3& place : PathMap) {
        // The n-th walkable place replaces the choice with a chance of 1/n. Of three, the first is
        // kept with 1/2 * 2/3 = 1/3, the same as the others.
        if (IsWalkable(place) && GlobalRandom().Int(0, ++walkable) == 0)
            goal = &place;
    }
    if (!goal)
        return;
    _endpos = Transform().Position();
    pathlist = RecastMove::findPath(_endpos, *goal);
}

void RobotMove::StepTowards(const Vector3& target)
{
    constexpr float step = 0.1f;   // a frame
    Vector3 p = MoveTowards(Transform().Position(), target, step);
    if (!IsFinite(p))
        return pathlist.clear();
    // Without a hit the height stays as it was, and the set lets each such position be logged only
    // once.
    if (const std::optional<RaycastHit> hit = Physics::Raycast({p.x, 5000, p.z}, -Vector3::Up(), 200000))
        p.y = hit->point.y;
    else if (ErrorPoint.insert({p.x, p.y, p.z}).second)
        Log::Warning("寻路机器人走到这里掉下去了 X" + ToText(p.x) + ",  Y" + ToText(p.y) + ",  Z" + ToText(p.z));
    Transform().SetPosition(p);
}

}   // namespace entities
