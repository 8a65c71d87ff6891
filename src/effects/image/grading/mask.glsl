// Grades by one table, where the mask is red; see grade.glsl.
#pragma shader Hidden/Tessary Color/Mask
#define TABLE _RgbTex
#define MASK
#include "effects/image/grading/grade.glsl"
