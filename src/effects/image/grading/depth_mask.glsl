// Grades by one table, as the depth curve says; see grade.glsl.
#pragma shader Hidden/Tessary Color/DepthMask
#define TABLE _RgbTex
#define DEPTH_MASK
#include "effects/image/grading/grade.glsl"
