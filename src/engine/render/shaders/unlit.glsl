// A texture times a colour, without light.
#pragma shader Unlit
#include "engine/render/shaders/textured.glsl"
