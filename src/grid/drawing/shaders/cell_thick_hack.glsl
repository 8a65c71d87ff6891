// Thick lines without a geometry stage.
#pragma shader Velmorant/Unlit Single Color Cell Thick Hack
#define THICK_VERTICES
#include "grid/drawing/shaders/lines.glsl"
