/*
 * Moves the main camera or an object along a WPath by a percentage that grows or shrinks each
 * frame. BeginMove sets the starting end and the direction, which the sign of mSpeed carries from
 * then on. In each update Place puts the driver on the spline, then UpdateSpeed fetches the speed
 * for the next frame or reports the end.
 */
#include "cutscenes/drama/w_event_move.h"

#include "cutscenes/drama/w_drama.h"
#include "engine/core/log.h"
#include "engine/render/cameras/camera.h"
#include "foundation/movement/ec_utility.h"

namespace cutscenes {

void WEventMove::Describe(ClassRecord<WEventMove>& c)
{
    c.Name("WEventMove", "WDE.WEventMove").Parent<WEvent>();
    c.Field("mPath", &WEventMove::mPath);
    c.Field("mDriverType", &WEventMove::mDriverType);
    c.Field("mDriver", &WEventMove::mDriver);
    c.Field("mDirType", &WEventMove::mDirType);
    c.Field("mTarget", &WEventMove::mTarget);
    c.Field("isRaycastHit", &WEventMove::isRaycastHit);
    c.Property("mPercent", &WEventMove::mPercent);
    c.Property("mSpeed", &WEventMove::mSpeed);
    c.Method("BeginMove", &WEventMove::BeginMove);
}

void WEventMove::OnStart()
{
    WEvent::OnStart();
    BeginMove(true);
}

void WEventMove::OnUpdate(float dt)
{
    if (!mDrama || mDrama->isFinished)
        return;
    // The speed is a share of the path per second, the position a percentage: 0.25 over 0.02
    // seconds adds 0.5.
    if (!std::exchange(firstly, false))
        mPercent += mSpeed * 100 * dt;
    // Placing comes first, so an overshoot to 103 still sets the driver on the very end before the
    // event finishes. When nothing could be placed, UpdateSpeed is skipped and the event goes on
    // waiting.
    if (Place(Clamp01(mPercent / 100)) && !UpdateSpeed())
        OnFinish();
}

void WEventMove::BeginMove(bool forward)
{
    firstly = true;
    mPercent = forward ? 0 : 100;
    // UpdateSpeed replaces the amount but keeps the sign, so this must not be 0.
    mSpeed = forward ? WPath::SlowSpeed : -WPath::SlowSpeed;
    UpdateSpeed();
}

bool WEventMove::UpdateSpeed()
{
    const WPath* path = Path();
    if (!path) {
        Log::Error("path is null:" + Object().Name());
        return false;
    }
    if ((mSpeed > 0 && mPercent >= 100) || (mSpeed < 0 && mPercent <= 0)) {
        mSpeed = 0;
        return false;
    }
    if (path->CanBeTravelled())
        mSpeed = path->SpeedAt(mPercent / 100) * (mSpeed > 0 ? 1.0f : -1.0f);
    return true;
}

bool WEventMove::Place(float parameter)
{
    const WPath* path = Path();
    const bool movesCamera = mDriverType == DRIVERTYPE::MAINCAMERA;
    Camera* camera = movesCamera ? Camera::Main() : nullptr;
    engine::Transform* driver = camera ? &camera->Transform() : movesCamera ? nullptr : mDriver.Get();
    if (!path || !path->CanBeTravelled() || !driver)
        return false;

    Vector3 position = SampleSpline(path->GetPointsPos(), parameter);
    // The driver stays where it was, but the frame counts as placed, so the move can still reach
    // its end.
    if (!IsFinite(position))
        return true;
    driver->SetPosition(position);
    Orient(*driver, *path, parameter);
    if (camera)
        camera->fieldOfView = SampleSpline(path->GetFovs(), parameter).x;
    if (isRaycastHit) {
        // This follows Orient, so the direction is taken from the point on the spline and not from
        // the ground.
        position.y = foundation::ECUtility::GetNavMeshHeight(position + Vector3{0, 10, 0});
        driver->SetPosition(position);
    }
    return true;
}

void WEventMove::Orient(engine::Transform& driver, const WPath& path, float parameter) const
{
    if (mDirType == DIRTIONTYPE::CURVE) {
        // Aims a little ahead. Near the end the parameter passes 1, where the spline's last
        // section goes on, so there is still a point to look at.
        driver.LookAt(SampleSpline(path.GetPointsPos(), parameter + 0.05f));
    } else if (mDirType == DIRTIONTYPE::POINT) {
        driver.SetRotation(Quaternion::LookRotation(SampleSpline(path.GetPointsForward(), parameter).Normalized(),
                                                    SampleSpline(path.GetPointsUp(), parameter).Normalized()));
    } else if (mDirType == DIRTIONTYPE::TARGET && mTarget) {
        driver.LookAt(mTarget->Position());
    }
}

}   // namespace cutscenes
