#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/draw_events.h"

namespace world {

using namespace engine;

/// Holds a camera's settings for screen adaptation, for scripts and authored scenes. It never changes the picture.
class CameraAdapter final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<CameraAdapter>& c);

    float Aspect() const { return aspect; }
    /// Ignores values of 0 or less.
    void SetAspect(float value) { aspect = value > 0 ? value : aspect; }

    // These do nothing; scripts still call them.
    void RefreshCameraRect() {}
    void SetRefreshCameraRect() {}
    void UpdateRect() {}
    void NotchAdpaterInner() {}

    float aspect = 16.0f / 9;     // width by height
    bool defaultExcute = false;   // cleared at creation
    int m_defaultMask = 0;
    Color m_defaultColor{0, 0, 0, 0};
    bool NeedUpdateRect = false;   // cleared whenever the object's camera has drawn
    Handle<Camera> m_camera;
    bool bIsMainCamera = false;
    bool WidthAdapter = true;

private:
    void Created() override { defaultExcute = false; }
    void Start() override;
    void AfterDrawing(Camera&) override { NeedUpdateRect = false; }
};

}   // namespace world
