// A building that fades in, cut out by its alpha.
#pragma shader Lumen Crest/BuildingFadeInOutCutOff
#pragma queue 2450
#define CUTOUT
#include "world/render/helpers/building_fade_body.glsl"
