// The bloom before the grading.
#pragma shader Hidden/Tessary Color/BloomTessory
#include "engine/render/image/bloom_pyramid.glsl"
