// Lines a pixel wide.
#pragma shader Velmorant/Unlit Single Color
#include "grid/drawing/shaders/lines.glsl"
