#pragma once

#include "engine/core/scene/game_object.h"
#include "world/camera/shake/shake_steps.h"

namespace world {

/// The life of a shake: its clock, its pause and its end. The derived classes add the motion.
///
/// A step moves the camera and also returns the offset. Under the rig only the offset and the field of view show, since
/// the rig poses the camera afterwards.
class CameraShakerBase
{
public:
    enum class eCameraState
    {
        Run,
        Stop,
        SelfPause,
        OuterPause   // never set
    };
    using Record = std::shared_ptr<CameraShakeDateBase>;

    static void Describe(ClassRecord<CameraShakerBase>& c);
    virtual ~CameraShakerBase() = default;

    /// Stops every shake and starts this one, `havePassedTime` seconds in. `endCb` runs once when it stops, for whatever
    /// reason; a record of another kind stops it at once. Without a camera or a record nothing happens.
    void StartShake(Handle<Camera> camera, Handle<GameObject> player, Record data, std::function<void()> endCb,
                    float havePassedTime, bool shakedByEditor);
    /// One frame; returns its offset along the shake's axes.
    Vector3 PostUpdate(float fDeltaT);
    /// Restores the field of view, neither position nor rotation.
    void StopShake();
    /// A paused shake doesn't move, but ages and ends on time.
    void SetPaused(bool isPaused);
    void FastForward(float havePassedTime);
    /// Starts the clock anew; both are ticks.
    void Init(int shakeLen, int pauseFrame);

    bool IsShaking() const { return m_eCameraState == eCameraState::Run || m_eCameraState == eCameraState::SelfPause; }

    bool ShakedByEditor = false;   // by a preview, which steps it by itself: the rig leaves it alone

protected:
    /// False for a record of another kind.
    virtual bool InitForShakeData(const Record& data) = 0;
    /// Computes `m_axes`; by default those of the camera.
    virtual void GenerateCameraOffsetVec3();
    virtual void OnEndOfShake() {}
    virtual Vector3 PostUpdateInner(float fDeltaT) = 0;

    /// How much of the record's decay has passed, 0 to 1, and how much is left; none outside it. Both are 0 for a decay
    /// without length.
    struct Decay
    {
        float passed;
        float left;
    };
    std::optional<Decay> DecayOf(const CameraShakeDateBase& data) const;

    Handle<Camera> m_stCamera;
    Handle<GameObject> m_stPlayer;
    ShakeAxes m_axes{{}, {}, {}};
    float m_fTimeEscaped = 0;    // seconds since the start
    float m_fTimeInterval = 0;   // seconds since the last jolt
    float m_fCameraPreFOV = 0;

private:
    friend class CameraShakeConfig;

    eCameraState m_eCameraState = eCameraState::Stop;
    float m_fAllTime = 0;   // seconds
    float m_fSelfPauseTime = 0;
    std::function<void()> m_fcEndCb;
    unsigned m_starts = 0;   // tells a shake from the one that its end action started
};

}   // namespace world
