#pragma once

#include "map_writer.h"
#include "rays.h"
#include "things.h"

namespace mapmaker {

/// Returns an object with the wind, and below it the woods and the grass in chunks that show near the player. Grass is
/// tinted darker where `casters` shade it by day.
Json WritePlants(const Description& map, const Things& things, const Obstacles& casters, const MapWriter& writer);

}   // namespace mapmaker
