// Pass 0 shrinks, and keeps values above 1 in 8 bits: the colour is to be divided by its alpha. Pass 1 resamples.
#pragma shader Hidden/QXV/DownSample
#pragma pass
#pragma pass
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"
#include "engine/render/image/bright.glsl"

#ifdef FRAGMENT
void main()
{
#if PASS == 0
    vec3 color = SourceAt(imageUv).rgb;
    result = vec4(color, 1.0) / clamp(Brightness(color), 1.0, 32.0);
#else
    result = Boxed(0.5);
#endif
}
#endif
