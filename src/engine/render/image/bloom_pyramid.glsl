// The passes of BloomPyramid: bright-pass with a knee, shrink, grow, add.
#pragma keywords HIGH_QUALITY
#pragma texture _AutoExposureTex
#pragma texture _BloomTex
#pragma passes 4
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"
#include "engine/render/image/bright.glsl"

#ifdef FRAGMENT
uniform sampler2D _AutoExposureTex;
uniform sampler2D _BloomTex;
uniform float _SampleScale;
uniform vec4 _Threshold;   // in linear light
uniform float _Params;     // the brightest that counts
uniform float _Bloom_Intensity;
uniform vec4 _Bloom_Color;

void main()
{
#if PASS == 0
#ifdef HIGH_QUALITY
    vec3 color = Boxed(1.0).rgb;
#else
    vec3 color = SourceAt(imageUv).rgb;
#endif
    color = clamp(color, 0.0, min(_Params, 4096.0)) * texelFetch(_AutoExposureTex, ivec2(0), 0).r;
    // The halo itself stays in gamma space, where 8 bits suffice.
    result = vec4(color * BrightShare(pow(Brightness(color), 2.2), _Threshold), 1.0);
#elif PASS == 1
    result = Boxed(1.0);
#elif PASS == 2
    result = Boxed(0.5 * _SampleScale) + texelFetch(_BloomTex, ivec2(gl_FragCoord.xy), 0);
#else
    vec4 source = Source();
    vec3 halo = textureLod(_BloomTex, imageUv, 0.0).rgb * _Bloom_Color.rgb * _Bloom_Intensity;
    // On a transparent background the halo brings its own alpha.
    result = vec4(source.rgb + halo, min(source.a + Brightness(halo), 1.0));
#endif
}
#endif
