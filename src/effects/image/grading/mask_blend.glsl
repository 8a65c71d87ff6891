// Grades by a mix of tables, where the mask is red; see grade.glsl.
#pragma shader Hidden/Tessary Color/MaskBlend
#define TABLE _RgbBlendCacheTex
#define MASK
#include "effects/image/grading/grade.glsl"
