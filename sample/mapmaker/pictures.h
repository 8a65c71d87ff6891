#pragma once

#include "engine/assets/picture.h"
#include "land.h"

namespace mapmaker {

/// The land seen from above, with the shadows that the sun casts of `casters` painted in.
Picture PaintLand(const Land& land, const Shape& casters, Vector2 sun);

/// Courses of pale stone blocks, without a seam when it repeats.
Picture PaintStone();

}   // namespace mapmaker
