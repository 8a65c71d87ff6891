/*
 * Flies the main camera's rig towards a boss and then hands it back. `StartMotion` switches the
 * follow controller off, puts the rig at the far point and sets two countdowns; `Update` closes in
 * on the near point, and from the arrival on runs the countdowns to the report and to the end. The
 * static `s_pilot` decides which of several overlapping motions may switch the controller on
 * again: the last one that took the rig.
 */
#include "world/camera/boss_cam_motion.h"

#include "foundation/maths/float_extension.h"
#include "world/camera/camera_maths.h"
#include "world/camera/main_camera.h"

namespace world {

void BossCamMotion::Describe(ClassRecord<BossCamMotion>& c)
{
    c.Method("StartMotion", &BossCamMotion::StartMotion);
    c.Method("RegisterOnMotionEnd", &BossCamMotion::RegisterOnMotionEnd);
}

void BossCamMotion::Created()
{
    // On an inactive object this step comes after `StartMotion`.
    if (m_starts == 0)
        SetEnabled(false);
}

void BossCamMotion::StartMotion(engine::Transform& target, const Vector3& targetOffset, float disFar, float disNear,
                                float speed, float reachTarDelay, float delay, float angle)
{
    ++m_starts;
    SetEnabled(true);
    if (MainCamera* main = MainCamera::Current()) {
        m_rig = main->camMain.transform();
        main->camMain.enable = false;
        s_pilot = InstanceId();
    }
    m_speed = speed;
    // Not-a-number would never count down to the end.
    m_untilReport = foundation::FloatExtension::ClampToAboveZero(reachTarDelay);
    // With delays of 1 and 2 the report comes 1 second after the arrival and the end 3 seconds
    // after it.
    m_untilFinish = foundation::FloatExtension::ClampToAboveZero(reachTarDelay + delay);

    const Vector3 direction = Quaternion::AngleAxis(angle, target.Right()) * target.Forward();
    const Vector3 origin = target.Position() + targetOffset;
    m_endPosition = origin + direction * disNear;
    if (m_rig) {
        Place(*m_rig, origin + direction * disFar);
        Face(*m_rig, -direction);
    }
}

void BossCamMotion::Update(float dt)
{
    constexpr float arrivedWithin = 0.2f;   // squared distance
    // Without a rig there is nothing to fly, so the end is reported at once and a waiting script
    // can go on.
    if (!m_rig) {
        if (ReportEnd())
            Finish();
        return;
    }

    // Covers a fraction of the remaining way in each frame and may never arrive exactly, hence the
    // tolerance of about 0.45 units.
    m_rig->SetPosition(Approach(m_rig->Position(), m_endPosition, dt * m_speed));
    if ((m_rig->Position() - m_endPosition).SquaredLength() > arrivedWithin)
        return;
    m_untilReport -= dt;
    m_untilFinish -= dt;
    if (m_untilReport <= 0 && !ReportEnd())
        return;
    if (m_untilFinish <= 0)
        Finish();
}

bool BossCamMotion::ReportEnd()
{
    // The callback may call `StartMotion` again, which raises `m_starts`; the caller must then not
    // finish the new flight.
    const int starts = m_starts;
    m_onMotionEnd.CallOnce();
    return !IsDestroyed() && starts == m_starts;
}

void BossCamMotion::Finish()
{
    SetEnabled(false);
    GiveRigBack();
    Destroy(this);
}

void BossCamMotion::Destroyed()
{
    GiveRigBack();
}

void BossCamMotion::GiveRigBack()
{
    if (s_pilot != InstanceId())
        return;
    s_pilot = 0;
    if (MainCamera* main = MainCamera::Current())
        main->camMain.enable = true;
}

}   // namespace world
