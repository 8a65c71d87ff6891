/*
 * Ties the life of a rig object to its controller: the constructor creates it and the destructor
 * destroys it. The virtual methods are registered once, here, and a call from a script still
 * reaches the override of the controller at hand.
 */
#include "world/camera/controllers/camera_ctrl_based.h"

namespace world {

void CameraCtrlBased::Describe(ClassRecord<CameraCtrlBased>& c)
{
    c.Field("fov", &CameraCtrlBased::fov);
    c.Field("enable", &CameraCtrlBased::enable);
    c.Computed("RestLerpTime", &CameraCtrlBased::RestLerpTime, &CameraCtrlBased::SetRestLerpTime);
    c.Property("transform", &CameraCtrlBased::transform);
    c.Property("LookTarget", &CameraCtrlBased::LookTarget);
    c.Method("ForcePosition", &CameraCtrlBased::ForcePosition);
    c.Method("OnSetTouchDeltaX", &CameraCtrlBased::OnSetTouchDeltaX);
    c.Method("OnSetTouchDeltaY", &CameraCtrlBased::OnSetTouchDeltaY);
    c.Method("OnSetTouchDeltaZoom", &CameraCtrlBased::OnSetTouchDeltaZoom);
    c.Method("OnLateTick", &CameraCtrlBased::OnLateTick);
    c.Method("ClearCameraShakeOffsetPos", &CameraCtrlBased::ClearCameraShakeOffsetPos);
}

CameraCtrlBased::CameraCtrlBased(std::string rigName)
{
    GameObject& rig = GameObject::Create(std::move(rigName));
    rig.KeepOverSceneLoads();
    m_rig = &rig.Transform();
}

CameraCtrlBased::~CameraCtrlBased()
{
    // The handle is empty if the object has gone before its controller.
    if (m_rig)
        Destroy(&m_rig->Object());
}

}   // namespace world
