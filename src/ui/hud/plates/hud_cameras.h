#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"

namespace ui {

using namespace engine;

/// The camera that shows the world and the one that shows the HUD over it. Scripts set them, for each class.
struct HudCameras
{
    template <class T>
    void Describe(ClassRecord<T>& c)
    {
        c.StaticField("gameCamera", &gameCamera);
        c.StaticField("uiCamera", &uiCamera);
    }

    // These throw when the camera isn't set, or was destroyed.
    Camera& Game() const;
    Camera& Ui() const;
    void Require() const;
    /// One that was set was destroyed, as when the map changes: until scripts set the next one, there is no place for
    /// anything over the world.
    bool IsCameraGone() const;

    /// Moves an element of a canvas to where the HUD's camera shows a point of the viewport, at z = 0 in the world. A
    /// point that isn't finite moves nothing.
    void PlaceFlat(Transform& element, const Vector3& viewport) const;

    Handle<Camera> gameCamera;
    Handle<Camera> uiCamera;
};

}   // namespace ui
