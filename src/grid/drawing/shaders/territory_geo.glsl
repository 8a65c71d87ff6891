// Thick lines, widened in the geometry stage.
#pragma shader Velmorant/Unlit Single Color Territory Geo
#pragma geometry
#define THICK_GEOMETRY
#include "grid/drawing/shaders/lines.glsl"
#pragma queue 2210
