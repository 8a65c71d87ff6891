#pragma once

#include "engine/assets/picture.h"
#include "land.h"

namespace mapmaker {

/// The land seen from above, without light.
Picture PaintLand(const Land& land);

/// Its lightmap: the sun where no ray towards it hits `casters`, and as much ambient light as rays reach the sky.
Picture BakeLightmap(const Land& land, const Shape& casters, const Description::Weather& weather);

/// A face of the sky's cube map, 0 to 5: clouds and the sun over mountains, whose feet are lost in the haze.
Picture PaintSky(int face, const Description::Weather& weather);

/// Courses of pale stone blocks, without a seam when it repeats.
Picture PaintStone();

}   // namespace mapmaker
