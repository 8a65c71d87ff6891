#pragma once

#include "engine/canvas/canvas.h"
#include "engine/render/cameras/draw_events.h"

namespace world {

using namespace engine;

/// On the first UI camera: shows a 3D camera's models over the canvas's layer "UI" and under its layer "UI2".
class GUI3DMixCameraMgr final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<GUI3DMixCameraMgr>& c);

    /// Nothing without a camera. It is mixed in while its object is active.
    void Open3DRender(Camera* camera3D);
    void Close3DRender();

    Handle<Camera> camera1;    // draws the canvas; while mixing, only the layer "UI"
    Handle<Camera> camera2;    // draws what lies over the models
    Handle<Camera> camera3d;   // none while closed
    Handle<Canvas> canvas;

private:
    void AfterDrawing(Camera&) override;
    void DrawCanvasWith(const Handle<Camera>& camera);

    bool m_isMixing = false;
};

/// Marks an object in authored scenes.
class UICameraButton final : public Component
{
public:
    static void Describe(ClassRecord<UICameraButton>&) {}
};

}   // namespace world
