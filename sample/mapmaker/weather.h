#pragma once

#include "description.h"
#include "map_writer.h"

// Each writes its assets, and returns its object. sample/packages/lua/shown/weather.lua works them.
namespace mapmaker {

/// A SwitchLightEnvironment. Below it are "day sun" and "day sky", and switched off "evening sun" and "evening sky".
/// A sky's `fogColor` and `backLightColor` are the haze and the ambient light that go with it.
Json WriteLightRigs(const Description& map, const MapWriter& writer);

/// A Weather, with "drops" and "splashes" switched off below it.
Json WriteRain(const MapWriter& writer);

}   // namespace mapmaker
