#pragma once

#include "world/camera/shake/camera_shakers.h"

namespace world {

/// The three shakers, of which at most one runs. The rig steps it in every late frame.
class CameraShakeConfig
{
public:
    static void Describe(ClassRecord<CameraShakeConfig>& c);
    static CameraShakeConfig& Instance();

    /// Null for a number that is no type.
    CameraShakerBase* GetCameraShakerByType(ShakerType type);
    bool InShakeState() const;

    /// See `CameraShakerBase::StartShake`; here the running shake also stops when camera or record are missing. An
    /// unknown type does nothing.
    void StartShake(ShakerType type, Handle<Camera> camera, Handle<GameObject> player, CameraShakerBase::Record data,
                    std::function<void()> endCb, float passedTime, bool shakedByEdiror);
    void StopAllShaker();
    void SetPauseStateForAllShaker(bool isPaused);
    /// Steps the running shake and returns its offset; zero when there is none, or it is a preview's and ignored.
    Vector3 PostUpdate(float deltaTime, bool ignoreEditorShake);

private:
    friend class CameraShakerBase;

    CameraShakeConfig() = default;
    /// Stops the running shake, and those that its end action starts.
    void MakeRoom();

    NormalCameraShaker m_normal;
    RoundCameraShaker m_round;
    WaveCameraShaker m_wave;
    const std::array<CameraShakerBase*, 3> m_shakers{&m_normal, &m_round, &m_wave};   // by `ShakerType`
};

}   // namespace world
