// Blended meshes, seen from the front.
#pragma shader Custom/SFX/AlphaBlend
#include "engine/render/shaders/blended.glsl"
