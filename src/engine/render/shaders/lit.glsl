// A texture times a colour, under the ambient light and the directional lights.
#pragma shader Lit
#define LIT
#include "engine/render/shaders/textured.glsl"
