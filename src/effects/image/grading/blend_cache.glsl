// Draws a table of 32 slices: `_RgbTex` mixed with `_LerpRgbTex` by `_LerpAmount`, whatever their sizes.
#pragma shader Hidden/Tessary Color/BlendCache
#pragma texture _RgbTex
#pragma texture _LerpRgbTex
#include "engine/render/image/blit.glsl"
#include "engine/render/image/lookup.glsl"

#ifdef FRAGMENT
uniform sampler2D _RgbTex, _LerpRgbTex;
uniform float _LerpAmount;

void main()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    vec3 color = vec3(pixel.x % 32, pixel.y, pixel.x / 32) / 31.0;
    result = vec4(mix(LookUp(_RgbTex, color), LookUp(_LerpRgbTex, color), _LerpAmount), 1.0);
}
#endif
