// Exposure and tone mapping without a table; see grade.glsl.
#pragma shader Hidden/Tessary Color/ProcessOnly
#include "effects/image/grading/grade.glsl"
