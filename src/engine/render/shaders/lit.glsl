// A texture times a colour, under the ambient light and the directional lights, or under the renderer's lightmap.
// `_Reflection`, 0 to 1, is the share of the scene's reflection in it.
//
// `_ALPHATEST_ON` drops what has an alpha under `_Cutoff`. The alpha goes to the blend as it is, as `_ALPHABLEND_ON` asks;
// under `_ALPHAPREMULTIPLY_ON` the colour is multiplied by it first. `_RIM_LIGHT_ON` adds a bright rim, which is
// narrower as `_RimLightPow` grows.
#pragma shader Lit
#include "engine/render/shaders/lit_surface.glsl"
