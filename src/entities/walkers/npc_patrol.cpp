/*
 * Alternates between walking to a point and idling there. Start puts the object on the first point
 * and sets off; Update ticks the move until it reports its end, then idles for m_idleTime and
 * chooses the next point. The type and the points are checked only in Enabled, so they have to be
 * set before it runs.
 */
#include "entities/walkers/npc_patrol.h"

#include "engine/maths/random.h"
#include "entities/animation/action_component.h"
#include "entities/movement/motion.h"

namespace entities {

void NpcPatrol::Describe(ClassRecord<NpcPatrol>& c)
{
    c.Field("m_patrolPos", &NpcPatrol::m_patrolPos);
    c.Field("m_patrolType", &NpcPatrol::m_patrolType);
    c.Field("m_idleTime", &NpcPatrol::m_idleTime);
    c.Field("m_idleAnimation", &NpcPatrol::m_idleAnimation);
    c.Field("m_moveAnimation", &NpcPatrol::m_moveAnimation);
    c.Method("SetPatrolData", &NpcPatrol::SetPatrolData);
}

void NpcPatrol::SetPatrolData(std::vector<Vector3> patrolPos, int patrolType, float idleTime, std::string idleAnimation,
                              std::string moveAnimation)
{
    // Only stores: the index isn't reset, and a component that has switched itself off stays off
    // until it is enabled again.
    m_patrolPos = std::move(patrolPos);
    m_patrolType = patrolType;
    m_idleTime = idleTime;
    m_idleAnimation = std::move(idleAnimation);
    m_moveAnimation = std::move(moveAnimation);
}

void NpcPatrol::Created()
{
    m_moveBehavior.SetTrans(&Transform());
    m_action = Object().Get<ActionComponent>();
}

void NpcPatrol::Enabled()
{
    if (m_patrolType == Off || m_patrolPos.size() < 2)
        SetEnabled(false);
}

void NpcPatrol::Start()
{
    if (!m_patrolPos.empty())
        Place(Transform(), m_patrolPos[0]);
    WalkToNextPoint();
}

void NpcPatrol::Update(float dt)
{
    if (m_curType == PatrolType::Idle) {
        m_waitTime += dt;
        if (m_waitTime >= m_idleTime)
            WalkToNextPoint();
    } else if (m_moveBehavior.Tick(dt)) {
        // Without a pause the next walk begins at once, and the idle animation isn't played.
        if (m_idleTime <= 0)
            return WalkToNextPoint();
        m_waitTime = 0;
        m_curType = PatrolType::Idle;
        Play(m_idleAnimation);
    }
}

void NpcPatrol::ChooseNextPoint()
{
    const int count = static_cast<int>(m_patrolPos.size());
    switch (m_patrolType) {
    case AtRandom:
        // The draw may pick the point where the figure already stands.
        m_posIndex = GlobalRandom().Int(0, count);
        break;
    case BackAndForth:
        // The step is 0 at first, so the first call stays at point 0 and sets it to 1. With three
        // points the index then goes 1, 2, 1, 0, 1.
        m_posIndex += m_addIndex;
        if (m_posIndex == 0)
            m_addIndex = 1;
        else if (m_posIndex == count - 1)
            m_addIndex = -1;
        break;
    case InALoop:
        // The maximum avoids a division by zero for an empty list, whose index WalkToNextPoint
        // then rejects.
        m_posIndex = (m_posIndex + 1) % std::max(count, 1);
        break;
    default:
        m_posIndex = 0;
    }
}

void NpcPatrol::WalkToNextPoint()
{
    ChooseNextPoint();
    // Scripts can shorten the list at any time. An index outside it starts no walk and leaves the
    // state as it was.
    if (m_posIndex < 0 || m_posIndex >= std::ssize(m_patrolPos))
        return;
    m_moveBehavior.SetData(m_patrolPos[m_posIndex], m_speed);
    m_curType = PatrolType::Move;
    Play(m_moveAnimation);
}

/// Last in its callers: it may call a script, which may destroy this component.
void NpcPatrol::Play(const std::string& action)
{
    // Passes a copy, because the field behind `action` goes with the component if a script
    // destroys it.
    if (m_action)
        m_action->PlayAnimation(std::string(action));
}

}   // namespace entities
