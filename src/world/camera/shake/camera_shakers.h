#pragma once

#include "world/camera/shake/camera_shaker_base.h"

// The three motions; their records tell what they look like.
namespace world {

class NormalCameraShaker final : public CameraShakerBase
{
private:
    bool InitForShakeData(const Record& data) override;
    void GenerateCameraOffsetVec3() override;
    Vector3 PostUpdateInner(float fDeltaT) override;

    /// Prepares the next jolt, to the other side.
    void Shake();

    std::shared_ptr<NormalCameraEffectData> m_stShakeData;
    int m_iMoveSign = 1;
    bool m_bUseRandom = false;
    bool m_bUseSmooth = false;
    float m_fOneShakeTime = 0;   // seconds a jolt
    ShakeStep m_jolt;
};

class RoundCameraShaker final : public CameraShakerBase
{
private:
    bool InitForShakeData(const Record& data) override;
    Vector3 PostUpdateInner(float fDeltaT) override;

    std::shared_ptr<RoundCameraShakeData> m_stShakeData;
    float m_fRadius = 0;
    ShakeCircle m_circle;
};

class WaveCameraShaker final : public CameraShakerBase
{
private:
    bool InitForShakeData(const Record& data) override;
    Vector3 PostUpdateInner(float fDeltaT) override;

    std::shared_ptr<WaveCameraShakeData> m_stShakeData;
    Quaternion m_stPreLocalRot;   // the wobble is added to it
    // Random places in the wave and in the noise, so that no two shakes look alike.
    float m_fStartOffset = 0;
    Vector3 m_stNoiseOffset;
};

}   // namespace world
