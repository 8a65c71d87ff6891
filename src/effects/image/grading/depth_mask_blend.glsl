// Grades by a mix of tables, as the depth curve says; see grade.glsl.
#pragma shader Hidden/Tessary Color/DepthMaskBlend
#define TABLE _RgbBlendCacheTex
#define DEPTH_MASK
#include "effects/image/grading/grade.glsl"
