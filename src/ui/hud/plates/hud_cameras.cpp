/*
 * Gives access to the two cameras of a HUD, with an exception in place of a null, and places
 * canvas elements through the second.
 */
#include "ui/hud/plates/hud_cameras.h"

namespace ui {

Camera& HudCameras::Game() const
{
    if (!gameCamera)
        throw std::invalid_argument("the HUD's gameCamera is not set");
    return *gameCamera;
}

Camera& HudCameras::Ui() const
{
    if (!uiCamera)
        throw std::invalid_argument("the HUD's uiCamera is not set");
    return *uiCamera;
}

void HudCameras::Require() const
{
    Game();
    Ui();
}

bool HudCameras::IsCameraGone() const
{
    // A destroyed camera leaves its id in the handle, while a handle that was never set has 0 and
    // doesn't count as gone.
    auto isGone = [](const Handle<Camera>& camera) { return !camera && camera.InstanceId() != 0; };
    return isGone(gameCamera) || isGone(uiCamera);
}

void HudCameras::PlaceFlat(Transform& element, const Vector3& viewport) const
{
    const Vector3 point = Ui().ViewportToWorld(viewport);
    if (IsFinite(point))
        element.SetPosition({point.x, point.y, 0});
}

}   // namespace ui
