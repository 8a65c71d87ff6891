// Thick lines without a geometry stage.
#pragma shader Velmorant/Unlit Single Color Territory Thick Hack
#define THICK_VERTICES
#include "grid/drawing/shaders/lines.glsl"
#pragma queue 2210
