/*
 * Builds one picture from three cameras, so that 3D models appear between two layers of a canvas.
 * Opening narrows `camera1` to the lower layer. Once that is drawn, `AfterDrawing` renders the 3D
 * camera and then `camera2` over it, lending the canvas to `camera2` for its pass. Closing gives
 * both layers back to `camera1`.
 */
#include "world/camera/effects/ui_cameras.h"

#include "engine/core/meanwhile.h"
#include "engine/core/scene/game_object.h"
#include "engine/core/scene/layers.h"

namespace world {

namespace {

/// Draws over what is there, and leaves the camera disabled.
void RenderOnTop(Handle<Camera> camera)
{
    if (!camera)
        return;
    camera->SetEnabled(true);
    // Without this, the pass would wipe out what the cameras before it have drawn.
    camera->clear = CameraClear::Nothing;
    camera->occlusion = false;
    camera->Render();
    // The handle is tested again because the camera may be gone once `Render` returns.
    if (camera)
        camera->SetEnabled(false);
}

}   // namespace

void GUI3DMixCameraMgr::Describe(ClassRecord<GUI3DMixCameraMgr>& c)
{
    c.Field("camera1", &GUI3DMixCameraMgr::camera1);
    c.Field("camera2", &GUI3DMixCameraMgr::camera2);
    c.Field("camera3d", &GUI3DMixCameraMgr::camera3d);
    c.Field("canvas", &GUI3DMixCameraMgr::canvas);
    c.Method("Open3DRender", &GUI3DMixCameraMgr::Open3DRender);
    c.Method("Close3DRender", &GUI3DMixCameraMgr::Close3DRender);
}

void GUI3DMixCameraMgr::Open3DRender(Camera* camera3D)
{
    if (!camera3D)
        return;
    camera3d = camera3D;
    if (camera1)
        camera1->layerMask = LayerMask(Layers::UI);
}

void GUI3DMixCameraMgr::Close3DRender()
{
    camera3d = nullptr;
    if (camera1)
        camera1->layerMask = LayerMask(Layers::UI, Layers::UI2);
    if (camera2)
        camera2->SetEnabled(false);
}

void GUI3DMixCameraMgr::AfterDrawing(Camera&)
{
    // One of the two others may stand on this object, and then ends up here again.
    if (m_isMixing || !camera1 || !camera2 || !camera3d || !camera3d->Object().IsActive())
        return;
    Meanwhile<bool> mixing(m_isMixing, true);
    camera1->SetEnabled(false);
    RenderOnTop(camera3d);
    // The canvas has to change hands before `camera2` renders, and goes back to `camera1` below
    // for the next frame's first pass.
    DrawCanvasWith(camera2);
    RenderOnTop(camera2);
    if (camera1)
        camera1->SetEnabled(true);
    DrawCanvasWith(camera1);
}

void GUI3DMixCameraMgr::DrawCanvasWith(const Handle<Camera>& camera)
{
    if (canvas)
        canvas->SetCamera(camera.Get());
}

}   // namespace world
