/*
 * Flies an object from a start point to an end point and tells a script when it is done. The
 * setters fill one context, Build derives the arc from it and runs the time that has already
 * passed, and Update then goes on in real time. Both advance through Step, which moves the bullet,
 * corrects its height, tilts its nose and leads the state from flying over landed to finished.
 * What Plan derived stays as it is until the next Build, even if a setter is called in between.
 */
#include "skills/flight/easy_bullet.h"

#include "engine/core/frame.h"
#include "engine/particles/trail_renderer.h"

namespace skills {

using foundation::FloatExtension;

void SkillEasyBulletUpdater::Describe(ClassRecord<SkillEasyBulletUpdater>& c)
{
    c.Method("SetTargetPos", &SkillEasyBulletUpdater::SetTargetPos);
    c.Method("SetInitPos", &SkillEasyBulletUpdater::SetInitPos);
    c.Method("SetInitForward", &SkillEasyBulletUpdater::SetInitForward);
    c.Method("SetLineSpeed", &SkillEasyBulletUpdater::SetLineSpeed);
    c.Method("SetAspectRatio", &SkillEasyBulletUpdater::SetAspectRatio);
    c.Method("SetRemainTick", &SkillEasyBulletUpdater::SetRemainTick);
    c.Method("SetRemainDepth", &SkillEasyBulletUpdater::SetRemainDepth);
    c.Method("SetPassedTime", &SkillEasyBulletUpdater::SetPassedTime);
    c.Method("SetTarget", &SkillEasyBulletUpdater::SetTarget);
    c.Method("SetIsBallisticFlight", &SkillEasyBulletUpdater::SetIsBallisticFlight);
    c.Method("SetEndLuaCallback", &SkillEasyBulletUpdater::SetEndLuaCallback);
    c.Method("Build", &SkillEasyBulletUpdater::Build);
}

SkillEasyBulletUpdater& SkillEasyBulletUpdater::SetTarget(GameObject* target)
{
    return Set(m_stFlyCtx.targetTransform, target ? &target->Transform() : nullptr);
}

SkillEasyBulletUpdater& SkillEasyBulletUpdater::SetInitForward(Point initForward)
{
    return initForward.value.Normalized() == Vector3() ? *this : Set(m_stFlyCtx.initForward, initForward);
}

SkillEasyBulletUpdater& SkillEasyBulletUpdater::SetEndLuaCallback(script::LUACALLBACKFUNC callback)
{
    m_fcLuaCallback = std::move(callback);
    return *this;
}

void SkillEasyBulletUpdater::Build()
{
    // Must come before LookAtTarget: GetTargetPos overwrites endPos with the place of the target
    // object, and the arc would be planned for that.
    Plan();
    m_fPassedTime = 0;
    m_fInnerTime = Time::SinceStartup();
    foundation::Place(Transform(), m_stFlyCtx.initPos);
    LookAtTarget();
    // Cleared after the jump to the start, so that no trail is drawn from the old place to the new
    // one.
    Object().VisitInChildren(ClassOf<TrailRenderer>(), false,
                             [](Component& trail) { static_cast<TrailRenderer&>(trail).Clear(); });
    m_bInit = true;
    ++m_builds;
    CatchUp(m_stFlyCtx.passedTime);
}

void SkillEasyBulletUpdater::Plan()
{
    Context& c = m_stFlyCtx;
    const Vector3 way = c.endPos - c.initPos;
    const float elevation = std::atan2(way.y, std::hypot(way.x, way.z));
    c.sin = std::sin(-elevation);
    c.cos = std::cos(elevation);
    c.initRotOffset = -elevation * RadToDeg;

    // The arc peaks at t / 2 with a height of a * t * t / 8, which is length * aspectRatio. For 30
    // units at 15 a second and a ratio of 0.2, t is 2, a and vy0 are 12, and the peak after 1
    // second is 12 - 6 = 6.
    const float length = way.Length();
    c.t = FloatExtension::Div(length, c.Speed());
    c.a = FloatExtension::Div(8 * length * c.aspectRatio, c.t * c.t);
    c.vy0 = c.a * c.t / 2;
    c.da = FloatExtension::Div(4 * length * c.aspectRatio, length * length);
    c.remainTime = c.remainTick / 30;
    c._haveAssignInGroud = false;
    c.state = BulletState::InFly;
}

void SkillEasyBulletUpdater::CatchUp(float seconds)
{
    constexpr float tick = 1.0f / 30;
    // Beyond about a million seconds, taking 1/30 from a float no longer changes it, so the loop
    // needs a bound of its own.
    constexpr int mostSteps = 1000000;
    // The end function may call Build on this same bullet, which sets m_bInit again. Only the
    // changed count then shows that the rest of the time belongs to a flight that is over.
    const std::uint32_t build = m_builds;
    for (int steps = 1; FloatExtension::IsGreaterOrEqual(seconds, tick); ++steps, seconds -= tick) {
        Step(tick);
        if (!m_bInit || build != m_builds || steps == mostSteps)
            return;
    }
    Step(seconds);
}

void SkillEasyBulletUpdater::FinishAll()
{
    // Cleared before the call, so that a Build made by the script stays in force.
    m_bInit = false;
    m_fcLuaCallback.CallOnce();
}

Vector3 SkillEasyBulletUpdater::GetTargetPos()
{
    if (m_stFlyCtx.targetTransform)
        m_stFlyCtx.endPos = m_stFlyCtx.targetTransform->Position();
    return m_stFlyCtx.endPos;
}

void SkillEasyBulletUpdater::LookAtTarget()
{
    foundation::Face(Transform(), GetTargetPos() - Object().Position());
}

void SkillEasyBulletUpdater::PlaceOnPath(float s)
{
    const Context& c = m_stFlyCtx;
    foundation::Face(Transform(), c.initForward);
    // The arc stands square to the line, so on a rising line it leans back. At 30 degrees upwards
    // sin is -0.5, and an arc of 2 shifts the bullet 1 back and about 1.73 up.
    const Vector3 offset{0, c.HeightAt(s), c.cos * s * c.Speed() + c.sin * c.ArcAt(s)};
    foundation::Place(Transform(), c.initPos + Transform().TransformDirection(offset));
}

void SkillEasyBulletUpdater::Update(float)
{
    if (!m_bInit)
        return;
    const double now = Time::SinceStartup();
    Step(static_cast<float>(now - std::exchange(m_fInnerTime, now)) * Time::Scale());
}

void SkillEasyBulletUpdater::Step(float dt)
{
    Context& c = m_stFlyCtx;
    m_fPassedTime += dt;
    const float flown = c._haveAssignInGroud ? std::min(m_fPassedTime, c.posMaxTimeT) : m_fPassedTime;
    const float s = c.state == BulletState::InFly ? Fly(dt, flown) : flown;
    if (flown >= c.t)
        LandOnHeight(flown);
    if (c.ballisticFlight)
        TiltNose(s);

    if (c.state == BulletState::InFly && c._haveAssignInGroud && c.posMaxTimeT <= m_fPassedTime)
        c.state = BulletState::InRenain;
    // Not an else branch: with no ticks to remain, the bullet lands and finishes in the same step.
    // The state is set before FinishAll, because a Build in the script's function sets it to InFly
    // again.
    if (c.state == BulletState::InRenain && m_fPassedTime >= c.posMaxTimeT + c.remainTime) {
        c.state = BulletState::IsFinish;
        FinishAll();
    }
}

float SkillEasyBulletUpdater::Fly(float dt, float flown)
{
    constexpr float turnSpeed = 360;   // degrees a second
    Context& c = m_stFlyCtx;
    Vector3 position = Object().Position();
    const Vector3 target = GetTargetPos();
    const Vector3 way = foundation::ECUtility::DistH(position, target);
    const Vector3 heading = way.Normalized();
    const Vector3 facing = foundation::Horizontal(Transform().Forward());
    // The share of the turn that fits into dt: 90 degrees need 0.25 seconds, so a step of 0.05
    // makes a fifth of it, 18 degrees.
    const float turn = FloatExtension::Div(dt, Angle(facing, heading) / turnSpeed);
    foundation::Face(Transform(), SphericalLerp(facing, heading, Clamp01(turn)));

    const float distance = way.Length();
    // A target that moved away raises the speed: 10 units with 0.5 seconds left need 20 a second,
    // even if the planned speed is 15.
    const float speed = std::max(c.Speed(), FloatExtension::Div(distance, std::max(c.t - flown, 0.0f)));
    if (distance <= speed * dt) {
        position = target;
        c._haveAssignInGroud = true;
        // An early arrival moves the clock on to the planned end, so the time to remain counts
        // from the landing.
        m_fPassedTime = c.posMaxTimeT = c.t;
        c.state = BulletState::InRenain;
    } else {
        position += heading * (speed * dt);
    }
    // Taken from the way that is left, not from the clock, so that height and ground distance run
    // out together. With t = 2, 7.5 units left at 15 a second give s = 1.5.
    const float s = c.t - FloatExtension::Div(distance, speed);
    foundation::Place(Transform(), {position.x, c.initPos.y + c.HeightAt(s), position.z});
    return s;
}

void SkillEasyBulletUpdater::LandOnHeight(float flown)
{
    Context& c = m_stFlyCtx;
    const Vector3 position = Object().Position();
    const bool aimsDown = FloatExtension::IsLess(c.endPos.y, c.initPos.y);
    // Aimed from height 5 at height 2 with a depth of 1, the bullet may sink to 1. A level or
    // rising shot is put at the target's height as soon as the flight time is over.
    const float lowest = aimsDown ? c.endPos.y - c.remainDepth : c.endPos.y;
    if (aimsDown && position.y >= lowest)
        return;
    foundation::Place(Transform(), {position.x, lowest, position.z});
    // A landing time that Fly has already set is kept.
    if (!std::exchange(c._haveAssignInGroud, true))
        c.posMaxTimeT = flown;
}

void SkillEasyBulletUpdater::TiltNose(float s)
{
    const Context& c = m_stFlyCtx;
    // The slope of the arc against the line, to which initRotOffset adds the line's own angle. It
    // is 0 at t / 2, and capping s at t keeps the final tilt after the landing.
    const float slope = std::atan(c.Speed() * -2 * c.da * (std::min(s, c.t) - c.t / 2));
    Vector3 angles = Transform().LocalEulerAngles();
    angles.x = c.initRotOffset - slope * RadToDeg;
    if (IsFinite(angles))
        Transform().SetEulerAngles(angles);
}

}   // namespace skills
