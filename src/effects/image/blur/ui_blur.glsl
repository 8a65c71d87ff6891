// Pass 0 blurs across into half the size, pass 1 upwards; grey with ENABLE_Luminance.
#pragma shader Q7/MobileUIBlur
#pragma keywords ENABLE_Luminance
#pragma pass
#pragma pass
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"

#ifdef FRAGMENT
void main()
{
    result = vec4(Blurred(PASS == 0 ? vec2(3.0, 0.0) : vec2(0.0, 1.5)).rgb, 1.0);
#ifdef ENABLE_Luminance
    result.rgb = vec3(Luminance(result.rgb));
#endif
}
#endif
