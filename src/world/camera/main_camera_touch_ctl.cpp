/*
 * While `DetectState` is set, every update looks up the current rig's follow controller again and
 * sends it to the chosen place.
 */
#include "world/camera/main_camera_touch_ctl.h"

#include "world/camera/main_camera.h"

namespace world {

void MainCameraMinimapViewer::Describe(ClassRecord<MainCameraMinimapViewer>& c)
{
    CameraDragState::Describe(c);
    c.Field("DetectState", &MainCameraMinimapViewer::DetectState);
    c.Field("dragBeginPosToWorld", &MainCameraMinimapViewer::dragBeginPosToWorld);
    c.Field("pixelRate", &MainCameraMinimapViewer::pixelRate);
}

void MainCameraMinimapViewer::Update(float)
{
    if (!DetectState || !MainCamera::Current())
        return;
    GetCameraCtl();
    MoveMainCamView(dragBeginPosToWorld.x, dragBeginPosToWorld.y, dragBeginPosToWorld.z);
}

void MainCameraMinimapViewer::GetCameraCtl()
{
    // The pointer shares ownership of the whole `MainCamera`, so the controller inside it stays
    // valid for this component even after the game has let go of that rig.
    if (MainCamera* main = MainCamera::Current())
        m_controller = {main->shared_from_this(), &main->camMain};
}

void MainCameraMinimapViewer::MoveMainCamView(float desX, float desY, float desZ)
{
    if (!m_controller)
        return;
    m_controller->minimapViewState = true;
    m_controller->ForceMoveCameraPosition(desX, desY, desZ);
}

}   // namespace world
