/*
 * Keeps the time of a shake and decides in each step whether it moves, rests or ends. `StartShake`
 * sets up the clock, lets the derived class take its record and catches up the time already
 * passed; after that `PostUpdate` advances the clock and hands the motion to `PostUpdateInner`.
 * Whether the time is up or the record doesn't fit, the end goes through `StopShake`, which
 * restores the field of view and runs the end action.
 */
#include "world/camera/shake/camera_shaker_base.h"

#include "foundation/maths/float_extension.h"
#include "world/camera/shake/camera_shake_config.h"

namespace world {

using foundation::FloatExtension;
using foundation::SkillBasicHelper;

void CameraShakerBase::Describe(ClassRecord<CameraShakerBase>& c)
{
    c.Property("IsShaking", &CameraShakerBase::IsShaking);
    c.Field("ShakedByEditor", &CameraShakerBase::ShakedByEditor);
    c.Method("StartShake", &CameraShakerBase::StartShake);
    c.Method("PostUpdate", &CameraShakerBase::PostUpdate);
    c.Method("StopShake", &CameraShakerBase::StopShake);
    c.Method("SetPaused", &CameraShakerBase::SetPaused);
}

void CameraShakerBase::StartShake(Handle<Camera> camera, Handle<GameObject> player, Record data,
                                  std::function<void()> endCb, float havePassedTime, bool shakedByEditor)
{
    if (!data || !camera)
        return;
    // Comes before the fields are replaced, so that a shake still running here ends with its own
    // camera, field of view and end action.
    CameraShakeConfig::Instance().MakeRoom();

    ShakedByEditor = shakedByEditor;
    m_stCamera = camera;
    m_stPlayer = player;
    m_fcEndCb = std::move(endCb);
    // Without a pause of its own the record gets its full length as pause time; `PostUpdate` tests
    // the end first, so that pause never sets in. This must precede `InitForShakeData`: the
    // derived class may already use the clock and the field of view, and `StopShake` does nothing
    // unless the state is running.
    Init(data->shake_length, data->use_self_pause ? data->self_pause_frame : data->shake_length);
    if (!InitForShakeData(data))
        return StopShake();
    // Only now, since an override may read the record that `InitForShakeData` has stored.
    GenerateCameraOffsetVec3();
    FastForward(havePassedTime);
}

void CameraShakerBase::Init(int shakeLen, int pauseFrame)
{
    ++m_starts;
    m_eCameraState = eCameraState::Run;
    m_fAllTime = SkillBasicHelper::TickToTime(shakeLen);
    m_fSelfPauseTime = SkillBasicHelper::TickToTime(pauseFrame);
    m_fTimeEscaped = m_fTimeInterval = 0;
    m_fCameraPreFOV = m_stCamera ? m_stCamera->fieldOfView : 0;
}

// For 0.04 s it makes two steps of 1/60 s and one of about 0.0067 s. Whatever lies beyond the
// greatest number of steps goes into the last one.
void CameraShakerBase::FastForward(float havePassedTime)
{
    const unsigned starts = m_starts;
    float rest = havePassedTime;
    for (int i = 0; rest >= ShakeCatchUpStep && i < MostShakeCatchUpSteps; ++i) {
        PostUpdate(ShakeCatchUpStep);
        // The end action may have started a new shake on this same object. It is shaking too, but
        // has another start number, and the rest of the old time isn't its own.
        if (!IsShaking() || m_starts != starts)
            return;
        rest -= ShakeCatchUpStep;
    }
    PostUpdate(rest);
}

Vector3 CameraShakerBase::PostUpdate(float fDeltaT)
{
    if (!IsShaking())
        return {};
    // A clock that ran backwards, or to not-a-number, would never reach the end.
    const float dt = FloatExtension::ClampToAboveZero(fDeltaT);
    // Both clocks also run during a pause, which is why a paused shake still ends on time.
    m_fTimeEscaped += dt;
    m_fTimeInterval += dt;
    if (FloatExtension::IsGreater(m_fTimeEscaped, m_fAllTime))
        StopShake();
    else if (FloatExtension::IsGreater(m_fTimeEscaped, m_fSelfPauseTime))
        m_eCameraState = eCameraState::SelfPause;
    else if (m_eCameraState == eCameraState::Run)
        return PostUpdateInner(dt);
    return {};
}

void CameraShakerBase::StopShake()
{
    if (m_eCameraState == eCameraState::Stop)
        return;
    m_fTimeEscaped = 0;
    // Set before the end action runs, so that a stop called from there returns at once and a start
    // isn't undone afterwards.
    m_eCameraState = eCameraState::Stop;
    if (m_stCamera)
        m_stCamera->fieldOfView = m_fCameraPreFOV;
    ShakedByEditor = false;
    OnEndOfShake();

    // Forgotten first: it may start the next shake.
    if (const std::function<void()> ended = std::exchange(m_fcEndCb, nullptr))
        ended();
}

// Resuming doesn't get past the record's own pause: once that time is over, the next `PostUpdate`
// pauses again.
void CameraShakerBase::SetPaused(bool isPaused)
{
    if (IsShaking())
        m_eCameraState = isPaused ? eCameraState::SelfPause : eCameraState::Run;
}

void CameraShakerBase::GenerateCameraOffsetVec3()
{
    m_axes = ShakeAxes::Of(m_stCamera ? &m_stCamera->Transform() : nullptr);
}

// In a shake of 2 s whose decay begins at 1 s, 1.5 s gives 0.5 passed and 0.5 left.
std::optional<CameraShakerBase::Decay> CameraShakerBase::DecayOf(const CameraShakeDateBase& data) const
{
    const float begin = SkillBasicHelper::TickToTime(data.decay_at);
    // The last step may lie a rounding error past the end.
    const float now = std::min(m_fTimeEscaped, m_fAllTime);
    if (!data.use_decay || now < begin)
        return std::nullopt;
    const float span = m_fAllTime - begin;
    return Decay{FloatExtension::Div(now - begin, span), FloatExtension::Div(m_fAllTime - now, span)};
}

}   // namespace world
