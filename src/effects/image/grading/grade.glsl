// The body of the grading shaders: exposure, tone mapper, dithering, then the table that TABLE names, as far as MASK or
// DEPTH_MASK let it.
//
// A pass's number is a sum of flags: 18 for mobile quality; for a low range 1 in linear space; for a high range 2, the
// tone mapper's number, 4 for dithering and 8 in linear space. Quality and space change nothing: the picture is in gamma.
#pragma texture _RgbTex
#pragma texture _RgbBlendCacheTex
#pragma texture _MaskTex
#pragma texture _DepthCurveLut
#pragma passes 36
#include "engine/render/image/blit.glsl"
#include "engine/render/image/depth.glsl"
#include "engine/render/image/lookup.glsl"

#define HIGH_RANGE (PASS % 18 >= 2)
#define MAPPER ((PASS % 18 + 2) % 4)
#define DITHERS ((PASS % 18 + 6) % 8 >= 4)

#ifdef FRAGMENT
uniform float _Exposure;
uniform float _ShoulderStrength, _LinearStrength, _LinearAngle, _ToeStrength, _ToeNumerator, _ToeDenominator;
uniform float _LinearWhite;
uniform sampler2D _RgbTex, _RgbBlendCacheTex, _MaskTex, _DepthCurveLut;

vec3 Filmic(vec3 x)
{
    return (x * (_ShoulderStrength * x + _LinearAngle * _LinearStrength) + _ToeStrength * _ToeNumerator) /
               (x * (_ShoulderStrength * x + _LinearStrength) + _ToeStrength * _ToeDenominator) -
           _ToeNumerator / _ToeDenominator;
}

vec3 ToneMapped(vec3 x)
{
#if MAPPER == 1
    return 1.0 - exp2(-x);
#elif MAPPER == 2
    return Filmic(x) / Filmic(vec3(_LinearWhite));
#elif MAPPER == 3
    return x * (2.51 * x + 0.03) / (x * (2.43 * x + 0.59) + 0.14);
#else
    return x;
#endif
}

void main()
{
    vec4 source = Source();
    vec3 color = source.rgb * _Exposure;
#if HIGH_RANGE
    color = ToneMapped(max(color, 0.0));
#if DITHERS
    color += (fract(dot(gl_FragCoord.xy, vec2(0.754878, 0.569840))) - 0.5) / 255.0;
#endif
#endif

#ifdef TABLE
    vec3 graded = LookUp(TABLE, color);
#if defined(DEPTH_MASK)
    float share = texelFetch(_DepthCurveLut, ivec2(clamp(Depth01(imageUv), 0.0, 1.0) * 1023.0 + 0.5, 0), 0).a;
#elif defined(MASK)
    float share = textureLod(_MaskTex, imageUv, 0.0).r;
#else
    float share = 1.0;
#endif
    color = mix(clamp(color, 0.0, 1.0), graded, share);
#endif
    result = vec4(color, source.a);
}
#endif
