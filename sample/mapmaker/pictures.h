#pragma once

#include "engine/assets/picture.h"
#include "land.h"

namespace mapmaker {

/// The land seen from above, without light.
Picture PaintLand(const Land& land);

/// Its lightmap: the sun where no ray towards it hits `casters`, and as much ambient light as rays reach the sky.
Picture BakeLightmap(const Land& land, const Shape& casters, const Description::Weather& weather);

/// Courses of pale stone blocks, without a seam when it repeats.
Picture PaintStone();

}   // namespace mapmaker
