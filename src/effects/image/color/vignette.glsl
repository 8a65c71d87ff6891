// `_Color` closes in from the edges: round in pass 0, along the edges in pass 1. `_Params`: the centre; the sharpness,
// which narrows the transition; the darkness, where 100 is nothing and 0 covers the corners.
#pragma shader Lumen Crest/Fast Vignette
#pragma value _Color 0 0 0 1
#pragma pass
#pragma pass
#define OWN_VERTEX
#include "engine/render/image/blit.glsl"

#ifdef VERTEX
uniform vec4 _Params;
uniform vec4 _Color;
flat out vec3 ramp;   // from a distance to the transition's 0..1: factor and offset; the most that is covered
out vec2 fromCenter;  // 1 at the edges

void main()
{
    PlaceImage();
    float amount = max(1.0 - _Params.w / 100.0, 0.0);
    float width = 0.7 / (1.0 + 0.0035 * max(_Params.z, -100.0));
    float start = 1.0 - amount * (0.4 + 0.5 * width);
    ramp = vec3(1.0 / width, -start / width, min(8.0 * amount, 1.0) * _Color.a);
    fromCenter = 2.0 * (uv.xy - _Params.xy);
}
#endif

#ifdef FRAGMENT
uniform vec4 _Color;
flat in vec3 ramp;
in vec2 fromCenter;

void main()
{
#if PASS == 0
    float away = length(fromCenter) * 0.7071;
#else
    vec2 square = min(fromCenter * fromCenter, 1.0);
    float away = square.x + square.y - square.x * square.y;
#endif
    float t = clamp(away * ramp.x + ramp.y, 0.0, 1.0);
    vec4 source = Source();
    result = vec4(mix(source.rgb, _Color.rgb, t * t * (3.0 - 2.0 * t) * ramp.z), source.a);
}
#endif
