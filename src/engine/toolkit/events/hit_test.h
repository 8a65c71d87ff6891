#pragma once

#include "engine/render/cameras/camera.h"

namespace engine {

/// The object whose collider takes a touch at a point of the screen, among the camera's layers; null for none.
///
/// Boxes below a panel come first: that of the highest panel, then of the highest widget depth, then the nearest. They
/// take nothing where they are clipped away or invisible. A box without a widget of its own counts with the highest
/// depth below it, and lies on top when there is none. Of all other colliders the nearest counts.
GameObject* HitTest(const Camera& camera, Vector2 screenPoint);

}   // namespace engine
