/*
 * Moves an actor in straight steps along the ground, either for one call or on each update until a
 * set end. The Play methods store speed and times; SimpleMove makes the step, and walls in the
 * default layer stop it.
 */
#include "skills/authoring/sandbox/skill_move.h"

#include "engine/core/frame.h"
#include "engine/physics/physics.h"
#include "foundation/movement/ec_utility.h"
#include "skills/authoring/usable_numbers.h"

namespace skills::sandbox {

namespace {

constexpr std::uint32_t wallMask = LayerMask(Layers::Default);
constexpr float feelerHeight = 1.6f;   // a step looks for walls this high above the feet,
constexpr float feelerReach = 0.5f;    // and this far ahead

}   // namespace

void SkillMove::Describe(ClassRecord<SkillMove>& c)
{
    c.Property("m_dest", &SkillMove::m_dest);
    c.Property("m_speed", &SkillMove::m_speed);
    c.Method("PlaySkillMove", &SkillMove::PlaySkillMove);
    c.Method("PlayJoystickMove", &SkillMove::PlayJoystickMove);
    c.Method("PlayContinuedMove", &SkillMove::PlayContinuedMove);
    c.Method("SimpleMove", &SkillMove::SimpleMove);
}

void SkillMove::Update(float)
{
    const float now = Time::Now();
    if (!m_isMove || now < m_delay)
        return;
    if (now <= m_endTime)
        SimpleMove();
    else
        Destroy(this);
}

void SkillMove::PlaySkillMove(float delay, float time, const Vector3& velocity, const Vector3& destination)
{
    m_isMove = true;
    m_delay = Time::Now() + delay;
    // With no positive time the end lies before the start, so the first update after the delay
    // destroys the component without a step.
    m_endTime = time > 0 ? m_delay + time : -1;
    m_speed = velocity;
    m_dest = destination;

    const Vector3 start = Moved().Position();
    // Slows the move so that it reaches the wall just as its time ends: a wall 2 units ahead and a
    // time of 0.5 s give a speed of 4.
    if (const auto wall = Physics::Raycast(start, velocity, Distance(start, destination), wallMask); wall && time > 0) {
        m_dest = wall->point;
        m_speed = velocity.Normalized() * (wall->distance / time);
    }
}

void SkillMove::PlayJoystickMove(const Vector3& velocity)
{
    m_speed = velocity;
    SimpleMove();
}

// Has no end of its own; it runs until another call replaces it or the component is destroyed.
void SkillMove::PlayContinuedMove(const Vector3& velocity)
{
    m_isMove = true;
    m_delay = 0;
    m_endTime = std::numeric_limits<float>::max();
    m_speed = velocity;
}

void SkillMove::SimpleMove()
{
    const Vector3 next = Transform().Position() + m_speed * Time::Delta();
    const Vector3 raised = next + Vector3::Up() * feelerHeight;
    // The height comes from the navigation mesh, so a vertical part of the speed doesn't lift the
    // actor.
    if (IsUsable(next) && !Physics::Raycast(raised, m_speed, feelerReach, wallMask))
        Moved().SetPosition({next.x, foundation::ECUtility::GetNavMeshHeight(raised), next.z});
}

Transform& SkillMove::Moved() const
{
    return Transform().Parent() ? *Transform().Parent() : Transform();
}

}   // namespace skills::sandbox
