// Blended pictures and lines, seen from both sides.
#pragma shader Sprites/Default
#pragma value _Cull 0
#include "engine/render/shaders/blended.glsl"
