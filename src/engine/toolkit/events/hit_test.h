#pragma once

#include "engine/render/cameras/camera.h"

namespace engine {

/// The object whose collider takes a touch at a point of the screen, among the camera's layers; null for none.
GameObject* HitTest(const Camera& camera, Vector2 screenPoint);

}   // namespace engine
