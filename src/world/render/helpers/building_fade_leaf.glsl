// Leaves that fade in: cut out, on both sides.
#pragma shader Lumen Crest/BuildingFadeInOutTree_Leaf
#pragma queue 2450
#pragma pass _Cull 0
#define CUTOUT
#include "world/render/helpers/building_fade_body.glsl"
