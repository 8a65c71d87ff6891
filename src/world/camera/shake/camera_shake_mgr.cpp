/*
 * Shakes one camera in plain jolts and puts it back when the time is up. A running shake goes from
 * `StartShake` through `PostUpdate`, frame by frame, to `StopShake`; `ForceUpdateCamera` instead
 * replays the jolts up to a timeline's tick in a single call. Both load their record through
 * `Take` and draw their motion from `NextJolt`, so they share the camera, the record, the sign and
 * the axes.
 */
#include "world/camera/shake/camera_shake_mgr.h"

#include "engine/core/log.h"
#include "foundation/maths/float_extension.h"

namespace world {

namespace {

// The circle has to start and step with the same radius, or its first step would also move the
// camera inwards or outwards.
constexpr float testCircleRadius = 1;

}   // namespace

void CameraState::ApplyTo(Camera& camera) const
{
    camera.Transform().SetPositionAndRotation(position, rotation);
    camera.fieldOfView = fov;
}

void CameraShakeMgr::Describe(ClassRecord<CameraShakeMgr>& c)
{
    c.StaticProperty("Instance", &Instance);
    c.StaticField("TestCameraFlag", &TestCameraFlag);
    c.Property("IsShaking", &CameraShakeMgr::IsShaking);
    c.Property("CameraStateStackIsEmpty", &CameraShakeMgr::CameraStateStackIsEmpty);
    c.Method("StartShake", &CameraShakeMgr::StartShake);
    c.Method("SetPaused", &CameraShakeMgr::SetPaused);
}

CameraShakeMgr& CameraShakeMgr::Instance()
{
    static CameraShakeMgr& manager = *new CameraShakeMgr;
    return manager;
}

void CameraShakeMgr::StartShake(Camera* camera, GameObject* player, Record data, float havePassedTime)
{
    if (!camera || !data)
        return;
    // The old shake must end before `m_camera` and `m_fov` are replaced, because stopping writes
    // to them. On the same camera this also takes the last jolt back before the position is read
    // as the new resting place.
    ForceStopShake();
    m_camera = camera;
    m_player = player;
    m_elapsed = foundation::FloatExtension::ClampToAboveZero(havePassedTime);
    m_sinceJolt = 0;
    m_shaking = true;
    m_paused = false;
    m_place = m_joltedTo = camera->Transform().LocalPosition();
    m_fov = camera->fieldOfView;
    Take(std::move(data));
}

// Needs a record, since it reads it at once. The sign starts at 1 and `NextJolt` flips it first,
// so an amplitude of 0.2 without randomness gives -0.2, then 0.2.
void CameraShakeMgr::Take(Record data)
{
    m_data = std::move(data);
    m_isRandom = m_data->is_random_factor;
    m_amplitude = m_data->amplitude;
    m_sign = 1;
    UpdateAxes();
}

void CameraShakeMgr::UpdateAxes()
{
    // Chosen again for each jolt, because the camera or the player may have turned since the last
    // one.
    m_axes.Choose(m_data->coordinate_type, m_camera.Get(), m_player.Get());
}

float CameraShakeMgr::Length() const
{
    return foundation::SkillBasicHelper::TickToTime(m_data->shake_length);
}

void CameraShakeMgr::SetPaused(bool paused)
{
    if (m_shaking)
        m_paused = paused;
}

Vector3 CameraShakeMgr::PostUpdate(float fDeltaT)
{
    if (!m_camera || !m_shaking || m_paused)
        return {};
    m_elapsed += fDeltaT;
    m_sinceJolt += fDeltaT;
    // `StopShake` drops the record, so nothing below may run after it.
    if (IsGreater(m_elapsed, Length())) {
        StopShake();
        return {};
    }
    // A `frequency` of 10 waits for more than 0.1 s. What a long frame leaves over is dropped
    // below, so a frame makes at most one jolt.
    if (!IsGreater(m_sinceJolt, 1 / m_data->frequency))
        return {};

    m_sinceJolt = 0;
    // Whoever moves the camera meanwhile, as the rig does in each frame, decides where it ends.
    const Transform& eye = m_camera->Transform();
    if (eye.LocalPosition() != m_joltedTo)
        m_place = eye.LocalPosition();
    // Back to the starting value first, so that the kicks don't add up here: from 60 with a kick
    // of 2 it goes to 58, then to 62.
    m_camera->fieldOfView = m_fov;
    const Vector3 offset = NextJolt().ApplyTo(m_camera.Get());
    // Read back from the transform, not computed, so that the exact comparison above tells whether
    // somebody else has moved the camera.
    m_joltedTo = eye.LocalPosition();
    return offset;
}

// `Jolt` leaves the field of view at 0, so its kick is filled in separately, with the same sign as
// the movement.
ShakeStep CameraShakeMgr::NextJolt()
{
    m_sign = -m_sign;
    UpdateAxes();
    ShakeStep jolt = Jolt(*m_data, m_amplitude, m_isRandom, m_sign, m_axes);
    jolt.fov = FovKick(*m_data, m_isRandom, m_sign);
    return jolt;
}

void CameraShakeMgr::StopShake()
{
    m_data = nullptr;
    m_elapsed = 0;
    m_shaking = false;
    if (m_camera) {
        Transform& eye = m_camera->Transform();
        // A camera that is no longer where the last jolt left it has been moved by somebody else,
        // and keeps that position.
        if (eye.LocalPosition() == m_joltedTo)
            eye.SetLocalPosition(m_place);
        m_camera->fieldOfView = m_fov;
    }
}

void CameraShakeMgr::ForceStopShake()
{
    if (m_shaking)
        StopShake();
}

void CameraShakeMgr::ForceUpdateCamera(int nowShakeTickCnt, Record data, Camera* camera, GameObject* player,
                                       const CameraState& initState)
{
    // The tick is remembered only when there are a camera and a record, because the exchange is
    // evaluated last.
    if (!camera || !data || std::exchange(m_iLastShakeTickCnt, nowShakeTickCnt) == nowShakeTickCnt)
        return;
    m_camera = camera;
    m_player = player;
    // Starting from the given state keeps the jolts of an earlier call out of this one.
    initState.ApplyTo(*camera);
    InitRoundShakeData(std::move(data));

    // Ticks are 1/30 s: tick 75 with `trigger_frame` 60 gives 0.5 s. Before the trigger the age is
    // negative, the loop doesn't run and the camera stays at `initState`.
    float age = (static_cast<float>(nowShakeTickCnt) - static_cast<float>(m_data->trigger_frame)) / 30;
    const float period = TestCameraFlag ? ShakeCatchUpStep : 1 / m_data->frequency;
    if (IsGreater(age, Length()) || period <= 0)
        return;
    // At 0.5 s and `frequency` 10 this makes five jolts. Repeated subtraction may leave the last
    // age just below 0.1, which the tolerant comparison still counts.
    for (int i = 0; IsGreaterOrEqual(age, period) && i < MostShakeCatchUpSteps; ++i, age -= period) {
        // The kicks of the field of view add up.
        const ShakeStep jolt = NextJolt();
        if (TestCameraFlag) {
            ShakeForRound();
            ShakeStep{{}, {}, jolt.fov}.ApplyTo(camera);
        } else {
            jolt.ApplyTo(camera);
        }
    }
}

void CameraShakeMgr::InitRoundShakeData(Record data)
{
    // Without a record the current one stays, and only the circle starts again.
    if (data)
        Take(std::move(data));
    m_circle = ShakeCircle(testCircleRadius);
}

Vector3 CameraShakeMgr::ShakeForRound()
{
    if (!m_data)
        return {};
    // The place on the circle was reached along the old axes, so they are kept until the step has
    // been worked out.
    const ShakeAxes before = m_axes;
    UpdateAxes();
    return m_circle.Step(m_data->frequency, testCircleRadius, before, m_axes).ApplyTo(m_camera.Get());
}

void CameraShakeMgr::PushCameraState(const CameraState& state)
{
    if (m_savedState)
        Log::Error("On CameraShakeMgr: 不允许在状态栈中存入复数个数据！请检查逻辑");
    else
        m_savedState = state;
}

std::optional<CameraState> CameraShakeMgr::PopCameraState(bool popTop)
{
    if (!m_savedState)
        Log::Error("On PopCameraPos: 逻辑有错！");
    // With `popTop` the slot is emptied for the next push; without it the state is only looked at.
    return popTop ? std::exchange(m_savedState, std::nullopt) : m_savedState;
}

bool CameraShakeMgr::IsGreaterOrEqual(float a, float b)
{
    // The tolerance grows with the larger of the two numbers, so it allows for rounding in long
    // times as well as in short ones.
    return a >= b || b - a < foundation::EPS::STRONG * std::max(std::abs(a), std::abs(b));
}

}   // namespace world
