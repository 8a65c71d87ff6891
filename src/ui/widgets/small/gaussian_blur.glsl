// Pass 0 shrinks; 1 blurs upwards and 2 across, in steps of `_DownSampleValue` pixels.
#pragma shader AAA_Q7/UI/q7_ui_gaussian_blur
#pragma value _DownSampleValue 1
#pragma passes 3
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"

#ifdef FRAGMENT
uniform float _DownSampleValue;

void main()
{
#if PASS == 0
    result = Boxed(1.0);
#else
    result = Blurred(_DownSampleValue * (PASS == 1 ? vec2(0.0, 1.0) : vec2(1.0, 0.0)));
#endif
    result.a = 1.0;
}
#endif
