/*
 * Registers a camera's adaptation settings and its do-nothing methods by name, and logs the
 * object's name at start.
 */
#include "world/camera/effects/camera_adapter.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

namespace world {

void CameraAdapter::Describe(ClassRecord<CameraAdapter>& c)
{
    c.Field("aspect", &CameraAdapter::aspect).Hidden();
    c.Field("defaultExcute", &CameraAdapter::defaultExcute).Hidden();
    c.Field("m_defaultMask", &CameraAdapter::m_defaultMask).Hidden();
    c.Field("m_defaultColor", &CameraAdapter::m_defaultColor).Hidden();
    c.Field("NeedUpdateRect", &CameraAdapter::NeedUpdateRect);
    c.Field("m_camera", &CameraAdapter::m_camera);
    c.Field("bIsMainCamera", &CameraAdapter::bIsMainCamera);
    c.Field("WidthAdapter", &CameraAdapter::WidthAdapter);
    // Reads and writes go through the getter and setter, so a value of 0 or less leaves the aspect
    // as it was: -1 written over 1.78 keeps 1.78. The field "aspect" above reaches the same member
    // without that check.
    c.Computed("Aspect", &CameraAdapter::Aspect, &CameraAdapter::SetAspect);
    c.Method("RefreshCameraRect", &CameraAdapter::RefreshCameraRect);
    c.Method("UpdateRect", &CameraAdapter::UpdateRect);
    c.Method("NotchAdpaterInner", &CameraAdapter::NotchAdpaterInner);
}

void CameraAdapter::Start()
{
    Log::Message("CameraAdapter :" + Object().Name());
}

}   // namespace world
