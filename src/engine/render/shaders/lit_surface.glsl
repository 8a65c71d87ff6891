// All of "Lit" but its name, for shaders that must look the same. They may define before it: CUTOUT, for `_ALPHATEST_ON`
// whatever the material says, and COVERAGE, the share of the pixels that is drawn.
#pragma keywords _ALPHATEST_ON _ALPHAPREMULTIPLY_ON _RIM_LIGHT_ON
#pragma value _Cutoff 0.5
#pragma value _RimLightPow 2
#pragma keywords LIGHTMAP REFLECTION ENABLE_CUSTOMLIGHT ENABLE_USEFOG
#pragma value _Reflection 0
#define LIT
#include "engine/render/shaders/textured.glsl"
