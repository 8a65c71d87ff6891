// A texture times a colour, under the ambient light and the directional lights, or under the renderer's lightmap.
// `_Reflection`, 0 to 1, is the share of the scene's reflection in it.
#pragma shader Lit
#pragma keywords LIGHTMAP REFLECTION ENABLE_CUSTOMLIGHT ENABLE_USEFOG
#pragma value _Reflection 0
#define LIT
#include "engine/render/shaders/textured.glsl"
