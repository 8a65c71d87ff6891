#pragma once

#include "description.h"
#include "map_writer.h"

// Each writes its assets, and returns its object.
namespace mapmaker {

/// It reaches to the horizon, and lies under the whole island. Its light is the object "day sun".
Json WriteSea(const Description& map, const MapWriter& writer);

/// A mirror, whose rim lies under the banks.
Json WritePond(const Description& map, const MapWriter& writer);

}   // namespace mapmaker
