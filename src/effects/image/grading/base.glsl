// Grades by one table; see grade.glsl.
#pragma shader Hidden/Tessary Color/Base
#define TABLE _RgbTex
#include "effects/image/grading/grade.glsl"
