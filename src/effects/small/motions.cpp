/*
 * Turns, hides and shifts objects over time. Delay deactivates its own object too, so a delayed
 * call by name has to wake it; a Restart on a sleeping object is remembered in m_isDue until
 * Enabled. AccelerationMove turns the device's tilt into short moves, each of which begins when
 * the tilt has changed enough.
 */
#include "effects/small/motions.h"

#include "engine/core/scene/subtree.h"
#include "engine/input/input.h"

namespace effects {

void SelfRotate::Describe(ClassRecord<SelfRotate>& c)
{
    c.Field("x", &SelfRotate::x);
    c.Field("y", &SelfRotate::y);
    c.Field("z", &SelfRotate::z);
}

void Delay::Describe(ClassRecord<Delay>& c)
{
    c.Field("delayTime", &Delay::delayTime);
    c.Method("DelayFunc", &Delay::DelayFunc);
}

void Delay::Start()
{
    m_hasStarted = true;
    Wait();
}

void Delay::Enabled()
{
    // Not set when DelayFunc itself wakes the object; otherwise that would begin the next wait at
    // once.
    if (m_isDue)
        Wait();
}

void Delay::Restart()
{
    Stop();
    // Before Start nothing is due, because Start begins the wait anyway.
    m_isDue = m_hasStarted;
    if (m_isDue && IsActiveAndEnabled())
        Wait();
}

void Delay::Stop()
{
    CancelCalls();
    m_isDue = false;
}

void Delay::Wait()
{
    m_isDue = false;
    CallLater("DelayFunc", delayTime);
    SetAllActive(false);
}

void Delay::SetAllActive(bool active)
{
    // By handle: the steps that this runs may end any of them.
    for (const Handle<engine::Transform>& transform : HandlesBelow<engine::Transform>(Object(), true)) {
        if (transform)
            transform->Object().SetActive(active);
    }
}

void AccelerationMove::Describe(ClassRecord<AccelerationMove>& c)
{
    c.Field("trans", &AccelerationMove::trans);
    c.Field("delta", &AccelerationMove::delta);
}

void AccelerationMove::Start()
{
    if (!trans)
        trans = &Transform();
    defaultPos = trans->LocalPosition();
}

void AccelerationMove::Update(float dt)
{
    const Vector3 tilt = Input::Acceleration();
    Follow(move.x, tilt.x);
    Follow(move.y, tilt.z);
    moveTime += 4 * dt;
    // A move takes a quarter of a second. It starts from the present position in each step, so the
    // share grows: with moveTime 0.2 a fifth of what is left, with 0.4 two fifths of the new rest.
    if (moveTime <= 1 && trans)
        trans->SetLocalPosition(Lerp(trans->LocalPosition(), targetPos, moveTime));
}

void AccelerationMove::Follow(float& offset, float tilt)
{
    // With a delta of 5, the tilt must change by 0.05 g before the target moves.
    if (std::abs(offset - 100 * tilt) >= static_cast<float>(delta)) {
        moveTime = 0;
        offset = 100 * tilt;
        targetPos = defaultPos + move;
    }
}

}   // namespace effects
