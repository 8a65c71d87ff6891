#pragma once

#include "engine/core/scene/game_object.h"

namespace world {

using namespace engine;

/// A rule for where a camera stands. It owns an empty scene object, its rig, and poses only that.
class CameraCtrlBased
{
public:
    static void Describe(ClassRecord<CameraCtrlBased>& c);

    CameraCtrlBased(const CameraCtrlBased&) = delete;
    CameraCtrlBased& operator=(const CameraCtrlBased&) = delete;
    virtual ~CameraCtrlBased();

    /// The rig; scene loads leave it in place. Null when a script has destroyed it.
    Transform* transform() const { return m_rig.Get(); }

    /// Seconds that the engine's camera still takes to reach the rig; 0 puts it there in every frame.
    float RestLerpTime() const { return m_fRestLerpTime; }
    void SetRestLerpTime(float seconds) { m_fRestLerpTime = seconds > 0 ? seconds : 0; }

    /// Puts the rig where it belongs, without smoothing.
    virtual void ForcePosition() {}
    virtual void OnSetTouchDeltaX(float /*val*/) {}
    virtual void OnSetTouchDeltaY(float /*val*/) {}
    virtual void OnSetTouchDeltaZoom(float /*val*/) {}
    /// Poses the rig for this frame. The offset is in the rig's axes: x right, y up, z forward.
    virtual void OnLateTick(float /*deltaTime*/, const Vector3& /*shakeOffset*/) {}
    void ClearCameraShakeOffsetPos() { m_fCameraShakeLocalOffset = {}; }
    virtual Transform* LookTarget() { return nullptr; }

    float fov = 45;   // the vertical field of view that it wants, in degrees
    bool enable = true;

protected:
    explicit CameraCtrlBased(std::string rigName);

    Vector3 m_fCameraShakeLocalOffset;   // as last applied

private:
    Handle<Transform> m_rig;
    float m_fRestLerpTime = 0;
};

}   // namespace world
