// A building that fades in, cut out and blended by its alpha.
#pragma shader Lumen Crest/BuildingFadeInOutTransparentCutoff2
#pragma queue 3000
#pragma pass _SrcBlend 5 _DstBlend 10
#define CUTOUT
#undef _ALPHAPREMULTIPLY_ON
#include "world/render/helpers/building_fade_body.glsl"
