/*
 * Follows a target on an orbit of yaw, pitch and distance, steered by scripts and by an
 * auto-rotation towards a locked transform or position. In each frame `OnLateTick` lets
 * `AutoRotate` choose new target angles, follows the target, shortens the distance at an obstacle
 * and hands it to `Pose`. Pitch turns before yaw, as both share `m_countdown`, and `TurnStep`
 * gives the size of each step. The boss view keeps the auto-rotation running and makes the lock
 * setters do nothing.
 */
#include "world/camera/controllers/main_camera_controller.h"

#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "foundation/maths/float_extension.h"
#include "foundation/movement/ec_utility.h"
#include "script/lua_callback.h"
#include "ui/controls/virtual_joystick.h"
#include "world/camera/camera_maths.h"
#include "world/camera/effects/skill_camera.h"
#include "world/camera/main_camera.h"
#include "world/camera/main_camera_touch_ctl.h"

namespace world {

namespace {

using foundation::FloatExtension;

constexpr Vector3 raycastOffset{0, -1, 0};       // from the rig to where the collision ray aims
constexpr Vector3 lockTransOffset{0, 1.4f, 0};   // from a locked transform to what is looked at
constexpr float nearestAtObstacle = 2;

/// Forgives a sine that rounding has left just outside -1..1.
float ArcSine(float sine)
{
    return std::asin(std::clamp(sine, -1.0f, 1.0f)) * RadToDeg;
}

/// Offers a reference that the game's rig keeps as the controller's own.
template <class T, Handle<T> MainCamera::*field>
void DescribeRigField(ClassRecord<MainCameraController>& c, const std::string& name)
{
    c.Computed(
        name,
        [](MainCameraController&) { return MainCamera::Current() ? (MainCamera::Current()->*field).Get() : nullptr; },
        [](MainCameraController&, T* value) {
            if (MainCamera* rig = MainCamera::Current())
                rig->*field = value;
        });
}

}   // namespace

void MainCameraController::Describe(ClassRecord<MainCameraController>& c)
{
    using Self = MainCameraController;
    DescribeOrbit(c);
    c.Field("target", &Self::target);
    c.Field("raycastLayer", &Self::raycastLayer);
    c.Field("lockYaw", &Self::lockYaw);
    c.Field("lockPitch", &Self::lockPitch);
    c.Field("lockZoom", &Self::lockZoom);
    c.Field("minimapViewState", &Self::minimapViewState);
    c.Field("screenDisRatio", &Self::screenDisRatio);
    c.Field("autoRotate", &Self::autoRotate);
    c.Field("AutoRotateYaw", &Self::AutoRotateYaw);
    c.Field("AutoRotatePitch", &Self::AutoRotatePitch);
    c.Field("DefaultPitchDegree", &Self::DefaultPitchDegree);
    c.Field("YawThreshold", &Self::YawThreshold);
    c.Field("PitchThreshold", &Self::PitchThreshold);
    c.Field("RotateYawDelay", &Self::RotateYawDelay);
    c.Field("followAutoRotYawSpeed", &Self::followAutoRotYawSpeed);
    c.Field("FollowAutoRotToPositionSpeed", &Self::FollowAutoRotToPositionSpeed);
    c.Field("FollowTransYawSpeed", &Self::FollowTransYawSpeed);
    c.Field("FollowAutoRotMaxSpeed", &Self::FollowAutoRotMaxSpeed);
    c.Field("FollowAutoRotMinSpeed", &Self::FollowAutoRotMinSpeed);
    c.Field("playerFightStatus", &Self::playerFightStatus);
    c.Computed("minPitch", &Self::MinPitch, &Self::SetMinPitch);
    c.Computed("maxPitch", &Self::MaxPitch, &Self::SetMaxPitch);
    c.Computed("FollowAutoRotMaxPitch", &Self::FollowAutoRotMaxPitch, &Self::SetFollowAutoRotMaxPitch);
    c.Property("CameraEulerY", [](Self&) { return CameraEulerY(); });
    DescribeRigField<ECCameraShake, &MainCamera::_cameraShaker>(c, "cameraShaker");
    DescribeRigField<ECCameraPush, &MainCamera::_cameraPush>(c, "cameraPush");
    c.Property("joystick", &Self::joystick);
    c.Method("set_LockPosition", &Self::SetLockPosition);
    c.Method("set_LockTrans", &Self::SetLockTrans);
    c.Method("set_LineMoveYSpeed", [](Self& self, float speed) { self.LineMoveYSpeed = speed; });

    c.Static("GetDegree", &GetDegree);
    c.Static("CalPitch", &CalPitch);
    c.Static("GetNormalDegree", &GetNormalDegree);
    c.Method("GetDeltaDegRotTo", [](Self&, float from, float to) { return GetDeltaDegRotTo(from, to); });
    c.Method("RotateTo", &Self::RotateTo);
    c.Method("FollowDirection", &Self::FollowDirection);
    c.Method("FollowTargetForward", &Self::FollowTargetForward);
    c.Method("FollowTargetBackward", &Self::FollowTargetBackward);
    c.Method("FollowTargetLeft", &Self::FollowTargetLeft);
    c.Method("FollowTargetRight", &Self::FollowTargetRight);
    c.Method("StopYawLerp", &Self::StopYawLerp);
    c.Method("UnLockTarget", &Self::UnLockTarget);
    c.Method("LockBossView", &Self::LockBossView);
    c.Method("UnLockBossView", &Self::UnLockBossView);
    c.Method("FreeView", &Self::FreeView);
    c.Method("ForceMoveCameraPosition", &Self::ForceMoveCameraPosition);
    c.Method("CalDisAfterCollision", &Self::CalDisAfterCollision);
    c.Method("AutoRotate", &Self::AutoRotate);
}

MainCameraController::MainCameraController() : OrbitController("MainCameraController")
{
    // The distance stays the same; the call is for `m_minPitchAtFloor`, which this class's version
    // of the setter works out.
    SetDefaultFollowDistance(DefaultFollowDistance());
}

// Angles

float MainCameraController::GetDegree(const Vector3& val)
{
    // Yaw as in `Orbit`. The sine gives an angle of 0 to 90, and the signs of x and z choose the
    // quadrant: (1, 0, -1) has an `a` of 45 and gives 315. Exactly +x gives 360, which
    // `GetDeltaDegRotTo` treats as 0.
    const Vector3 n = Horizontal(val);
    const float a = std::abs(ArcSine(n.z));
    if (n.x > 0)
        return n.z > 0 ? a : 360 - a;
    return n.z >= 0 ? 180 - a : 180 + a;
}

float MainCameraController::CalPitch(const Vector3& val)
{
    // Straight up gives 90, level 0, straight down -90.
    return 90 - Angle(val, Vector3::Up());
}

float MainCameraController::GetNormalDegree(float val)
{
    // `fmod` keeps the sign, so -370 gives -10 first, then 350.
    return std::fmod(std::fmod(val, 360.0f) + 360, 360.0f);
}

float MainCameraController::GetDeltaDegRotTo(float degFrom, float degTo)
{
    // The shorter way round, with its sign: from 350 to 10 the difference is -340, which becomes
    // 20.
    const float d = GetNormalDegree(degTo) - GetNormalDegree(degFrom);
    return d > 180 ? d - 360 : d < -180 ? d + 360 : d;
}

float MainCameraController::CameraEulerY()
{
    const Camera* camera = Camera::Main();
    return camera ? camera->Transform().EulerAngles().y : 0;
}

float MainCameraController::HalfFieldOfViewHorizontal()
{
    // A vertical 90 degrees at 16 by 9 has a half of 45, which widens to about 60.6. Without a
    // camera the last result is returned.
    if (const Camera* camera = Camera::Main())
        m_halfFovHorizontal = std::atan(std::tan(camera->fieldOfView / 2 * DegToRad) * camera->Aspect()) * RadToDeg;
    return m_halfFovHorizontal;
}

float MainCameraController::HalfFieldOfViewVertical()
{
    if (const Camera* camera = Camera::Main())
        m_halfFovVertical = camera->fieldOfView / 2;
    return m_halfFovVertical;
}

// Limits

void MainCameraController::SetMinPitch(float value)
{
    // Kept twice, because `AutoRotate` replaces `m_minPitch` while it works and restores it from
    // `m_chosenMinPitch`.
    m_chosenMinPitch = m_minPitch = std::min(CheckPitch(value), m_maxPitch);
}

void MainCameraController::SetMaxPitch(float value)
{
    m_maxPitch = std::max(CheckPitch(value), m_minPitch);
}

void MainCameraController::SetFollowAutoRotMaxPitch(float value)
{
    m_followAutoRotMaxPitch = std::clamp(value, 0.0f, 89.0f);
}

void MainCameraController::SetDefaultFollowDistance(float value)
{
    // The base goes first, since the next step reads the distance back. With a `targetOffset.y` of
    // 2 and a distance of 10 the floor pitch is about -5.7 degrees, which puts the camera 1 unit
    // above the target's own position.
    OrbitController::SetDefaultFollowDistance(value);
    // Not a number for very short distances: no pitch is then lower than it.
    m_minPitchAtFloor = -RadToDeg * std::asin((targetOffset.y + raycastOffset.y) / DefaultFollowDistance());
}

void MainCameraController::SetMaxFollowDistance(float value)
{
    m_maxFollowDistance = std::max(0.0f, value);
    SetDefaultFollowDistance(DefaultFollowDistance());
}

void MainCameraController::SetMinFollowistance(float value)
{
    m_minFollowistance = std::max(0.0f, value);
    SetDefaultFollowDistance(DefaultFollowDistance());
}

// Turning and moving

void MainCameraController::SetTargetYaw(float value)
{
    if (lockYaw)
        return;
    m_targetYaw = value;
    if (script::wLua::L)
        script::CallGlobal("OnYawChanged", value);
}

void MainCameraController::SetTargetPitch(float value)
{
    // The lower limit is applied last; `AutoRotate` may have moved it.
    if (!lockPitch)
        m_targetPitch = std::max(std::min(CheckPitch(value), m_maxPitch), m_minPitch);
}

void MainCameraController::RotateTo(float tarYawDeg, float tarPitchDegree)
{
    // The goal may pass 360 so that the turn takes the shorter way: from 350 to 10 it becomes 370.
    SetTargetYaw(yawDegree + GetDeltaDegRotTo(yawDegree, tarYawDeg));
    SetTargetPitch(pitchDegree + GetDeltaDegRotTo(pitchDegree, tarPitchDegree));
}

void MainCameraController::FollowTargetSide(const Vector3& localDirection, float pitchDeg)
{
    if (target)
        FollowDirection(target->TransformDirection(localDirection), pitchDeg);
}

void MainCameraController::StopYawLerp()
{
    if (target)
        m_targetYaw = yawDegree;
}

void MainCameraController::FreeView(bool isFree, float deltaX, float deltaZ)
{
    // The first call with `isFree` only saves the offset and ignores the deltas; the first one
    // without it restores what was saved.
    if (isFree && !m_offsetBeforeFreeView) {
        m_offsetBeforeFreeView = targetOffset;
    } else if (!isFree && m_offsetBeforeFreeView) {
        targetOffset = *m_offsetBeforeFreeView;
        m_offsetBeforeFreeView.reset();
    } else {
        // The deltas are turned by the yaw and replace the offset instead of adding to it. At yaw
        // 0 and a ratio of 0.1, deltas of 50 and 20 give x -5 and z -2; y stays.
        const float cosine = std::cos(yawDegree * DegToRad), sine = std::sin(yawDegree * DegToRad);
        targetOffset.x = screenDisRatio * (-deltaX * cosine - deltaZ * sine);
        targetOffset.z = screenDisRatio * (deltaX * sine - deltaZ * cosine);
    }
}

void MainCameraController::ForceMoveCameraPosition(float desX, float, float desZ)
{
    if (Transform* rig = transform())
        Place(*rig, {desX, rig->Position().y, desZ});
}

// The frame

void MainCameraController::OnLateTick(float deltaTime, const Vector3& shakeOffset)
{
    if (!enable || !transform() || !target || minimapViewState)
        return;
    AutoRotate(deltaTime);
    Follow(target->Position(), deltaTime);

    float wanted = DefaultFollowDistance();
    if (!lockZoom) {
        // The ray goes towards where the rig still stands, as `Pose` comes later. With 8 wanted,
        // an obstacle at 5 gives 5, and one at 1 gives 2.
        if (const auto hit = DistanceToObstacle(CurrentTargetPosition, transform()->Position(), wanted))
            wanted = std::max(*hit, nearestAtObstacle);
    }
    Pose(wanted, deltaTime, shakeOffset);
}

float MainCameraController::CalDisAfterCollision(const Vector3& camPos, const Vector3& tarPos, bool lockZoom) const
{
    // Reaches as far as the largest distance, not the default one, and the result may be shorter
    // than `nearestAtObstacle`. The parameter hides the field of the same name.
    return lockZoom ? m_maxFollowDistance
                    : DistanceToObstacle(tarPos, camPos, m_maxFollowDistance).value_or(m_maxFollowDistance);
}

std::optional<float> MainCameraController::DistanceToObstacle(const Vector3& from, const Vector3& camPos,
                                                              float reach) const
{
    const Vector3 direction = (camPos + raycastOffset - from).Normalized();
    const auto hit = Physics::Raycast(from, direction, reach, static_cast<std::uint32_t>(raycastLayer));
    return hit ? std::optional(hit->distance) : std::nullopt;
}

// Auto-rotation

void MainCameraController::SetLockPosition(const Vector3& position)
{
    if (m_bossView)
        return;
    // While this is pending, turns skip their countdown and use `FollowAutoRotToPositionSpeed`.
    m_lockPosition = position;
    autoRotate = m_lockPositionPending = true;
}

void MainCameraController::SetLockTrans(Transform* locked)
{
    if (m_bossView)
        return;
    m_lockTrans = locked;
    autoRotate = true;
    m_lockPositionPending = false;
}

void MainCameraController::UnLockTarget()
{
    if (m_bossView)
        return;
    autoRotate = false;
    m_lockTrans = nullptr;
}

void MainCameraController::AutoRotate(float deltaTime)
{
    if (!autoRotate && !m_bossView) {
        m_minPitch = m_chosenMinPitch;
        return;
    }
    if (const MainCameraTouchCtl* touch = MainCameraTouchCtl::instance(); touch && touch->isDrag()) {
        // The finger wins. A turn that is interrupted here has to start anew, countdown included.
        m_turningPitch = m_turningYaw = false;
        return;
    }
    // The chosen minimum could keep the camera from sinking low enough to look up at a high lock.
    // A `m_followAutoRotMaxPitch` of 30 allows -30.
    m_minPitch = -m_followAutoRotMaxPitch;
    if (!target || !transform())
        return;

    // While `TurnPitch` returns true the yaw waits, so that only one of the two runs `m_countdown`
    // down in a frame.
    if (!AutoRotatePitch)
        m_turningPitch = false;
    else if (TurnPitch(deltaTime))
        return;

    if (AutoRotateYaw)
        TurnYaw(deltaTime);
    else
        m_turningYaw = false;
}

float MainCameraController::PitchGoal()
{
    if (!m_lockTrans)
        return DefaultPitchDegree;

    // The camera keeps up with what rises, and sinks slowly.
    const Vector3 locked = m_lockTrans->Position();
    // Overwrites the field in each frame that gets here, so a script's value lasts only while no
    // transform is locked.
    FollowAutoRotMinSpeed = locked.y > m_lastLockHeight ? 10 : 0.5f;
    m_lastLockHeight = locked.y;

    // It would stand on the line from the lock through the target.
    const Vector3 lookedAt = target->Position() + targetOffset;
    const Vector3 toLock = (locked + lockTransOffset - lookedAt).Normalized();
    // A lock above the point looked at gives a negative pitch: a `toLock.y` of 0.5 gives -30. One
    // below it gives a positive pitch, and the default is used instead.
    const float goal = ArcSine(-toLock.y);
    if (goal > 0)
        return DefaultPitchDegree;
    const Vector3 eye = lookedAt - toLock * DefaultFollowDistance();
    // The ground is looked up only for a goal below the floor pitch, which replaces the goal if
    // the camera would stand on or under the ground.
    const bool isUnderGround = goal < m_minPitchAtFloor && eye.y <= foundation::ECUtility::GetNavMeshHeight(eye);
    return isUnderGround ? m_minPitchAtFloor : goal;
}

bool MainCameraController::TurnPitch(float deltaTime)
{
    const float delta = GetDeltaDegRotTo(pitchDegree, PitchGoal());
    if (std::abs(delta) > PitchThreshold && !m_turningPitch) {
        m_turningPitch = true;
        m_countdown = m_lockTrans ? 0 : RotateYawDelay;
    }
    if (!m_turningPitch)
        return false;

    m_countdown -= deltaTime;
    // Returns true while waiting, too, which holds the yaw back.
    if (m_countdown > 0 && !m_lockPositionPending)
        return true;
    if (std::abs(delta) < 0.5f) {
        m_turningPitch = false;
        // The yaw turn that follows must not wait a second time.
        m_skipYawDelay = true;
    }
    SetTargetPitch(pitchDegree + TurnStep(delta, followAutoRotYawSpeed, FollowAutoRotMinSpeed, deltaTime));
    return true;
}

MainCameraController::YawPace MainCameraController::PlanYaw()
{
    const Vector3 lock = m_lockTrans ? m_lockTrans->Position() : m_lockPosition;
    const float delay = m_lockTrans ? 0.5f : RotateYawDelay;
    const Vector3 toLock = Horizontal(lock - target->Position());
    const Vector3 forward = Horizontal(transform()->Forward());
    // The camera belongs on the far side of the target from the lock, hence the minus.
    const float behind = GetDegree(-toLock);
    const bool isSteering = m_joystick.IsPressed() && !m_bossView;

    // While the player steers, a locked transform is only kept on the screen.
    if (isSteering && m_lockTrans) {
        const float beyondEdge =
            Angle(Horizontal(lock - transform()->Position()), forward) - HalfFieldOfViewHorizontal();
        // From 10 degrees inside the edge outwards, the camera turns far enough to bring the lock
        // about 20 degrees inside: half a view of 45 and a lock at 40 give -5, so the yaw goal is
        // 15 degrees away.
        if (beyondEdge > -10) {
            StartYawTurn(delay);
            m_yawGoal = yawDegree + (beyondEdge + 20) * FloatExtension::Sign(GetDeltaDegRotTo(yawDegree, behind));
        } else {
            m_turningYaw = false;
        }
        return {.rate = FollowTransYawSpeed, .minStep = 3, .tolerance = 10};
    }

    // While the player steers, or right after a pitch turn, the turn starts at once. The flag is
    // used up only when a turn starts without steering.
    if (Angle(toLock, forward) > YawThreshold && !m_turningYaw)
        StartYawTurn(isSteering || std::exchange(m_skipYawDelay, false) ? 0 : delay);
    m_yawGoal = behind;
    return {.rate = isSteering ? 10 : followAutoRotYawSpeed, .minStep = FollowAutoRotMinSpeed, .tolerance = 0.1f};
}

void MainCameraController::StartYawTurn(float delay)
{
    // The countdown is set only at the start, as `PlanYaw` may call this in each frame of a turn.
    if (!std::exchange(m_turningYaw, true))
        m_countdown = delay;
}

void MainCameraController::TurnYaw(float deltaTime)
{
    const YawPace pace = PlanYaw();
    m_countdown -= deltaTime;
    if (!m_turningYaw || (m_countdown > 0 && !m_lockPositionPending))
        return;

    // Bypasses `lockYaw` and "OnYawChanged".
    const float delta = GetDeltaDegRotTo(yawDegree, m_yawGoal);
    m_targetYaw = yawDegree + TurnStep(delta, pace.rate, pace.minStep, deltaTime);
    if (std::abs(delta) < pace.tolerance)
        m_turningYaw = m_lockPositionPending = false;
}

float MainCameraController::TurnStep(float delta, float rate, float minStep, float deltaTime) const
{
    const float remaining = std::abs(delta);
    // Steps are degrees a call, and only `wanted` depends on the frame time. A delta of -40 at a
    // rate of 5 and 0.02 seconds wants 4; a maximum of 3 makes it -3. Near the goal `minStep`
    // keeps the turn from creeping, and the last `min` from overshooting: with 0.3 left and a
    // minimum of 0.5 the step is 0.3.
    const float wanted = remaining * deltaTime * (m_lockPositionPending ? FollowAutoRotToPositionSpeed : rate);
    const float step = wanted > FollowAutoRotMaxSpeed ? FollowAutoRotMaxSpeed : std::max(wanted, minStep);
    return FloatExtension::Sign(delta) * std::min(step, remaining);
}

}   // namespace world
