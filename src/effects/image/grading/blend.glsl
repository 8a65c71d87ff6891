// Grades by a mix of tables; see grade.glsl.
#pragma shader Hidden/Tessary Color/Blend
#define TABLE _RgbBlendCacheTex
#include "effects/image/grading/grade.glsl"
