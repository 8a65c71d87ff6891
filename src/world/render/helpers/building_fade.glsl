// An opaque building that fades in.
#pragma shader Lumen Crest/BuildingFadeInOut
#include "world/render/helpers/building_fade_body.glsl"
