#pragma once

#include "engine/assets/picture.h"
#include "land.h"
#include "rays.h"

#include <functional>

namespace mapmaker {

/// `paint` returns the colour at texture coordinates from 0 to 1; it is called from several threads.
Picture PaintSquare(int size, const std::function<Color(Vector2)>& paint);

/// The land seen from above, without light.
Picture PaintLand(const Land& land);

Vector3 TowardsSun(const Description::Daylight& light);

/// Its lightmap: the sun where no ray towards it hits the land or `casters`, and as much ambient light as rays reach the
/// sky.
Picture BakeLightmap(const Land& land, const Obstacles& casters, const Description::Daylight& light, int size);

/// A face of a cube map of the sky, which is the same above and below the horizon.
Picture PaintSkyFace(const Description::Daylight& light, bool isSide);

/// Slopes of small waves in red and green, and streaks of foam. Both repeat without a seam.
Picture PaintRipples();
Picture PaintFoam();

/// Courses of pale stone blocks, without a seam when it repeats.
Picture PaintStone();

}   // namespace mapmaker
