#pragma once

#include "script/lua_callback.h"
#include "world/camera/controllers/camera_ctrl_based.h"

namespace world {

/// Frames a boss fight: stands behind the player on the line from the boss, and looks at the boss. It takes no input and
/// runs whatever `enable` says.
class BossCameraController final : public CameraCtrlBased
{
public:
    static void Describe(ClassRecord<BossCameraController>& c);

    BossCameraController();

    /// The boss.
    Transform* Target() const { return m_target.Get(); }
    void SetTarget(Transform* boss);
    /// Called without arguments, once for each boss that is lost; also when there never was one.
    void RegisterOnTargetDestroy(script::LUACALLBACKFUNC callBack) { m_onTargetDestroy = std::move(callBack); }

    void ForcePosition() override { OnLateTick(100000, {}); }
    void OnLateTick(float deltaTime, const Vector3& shakeOffset) override;

    Handle<Transform> player;
    float cam2playerDistance = 2;   // on the ground
    float camHeightOffset = 2;      // above the player
    float targetHeightOffset = 0;   // of what is looked at, above the boss

private:
    Handle<Transform> m_target;
    bool m_lossUnreported = true;
    script::LUACALLBACKFUNC m_onTargetDestroy;
    Vector3 m_smoothedPlayer;
    Vector3 m_smoothedTarget;
};

}   // namespace world
