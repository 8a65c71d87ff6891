// Pass 0 keeps what is above `_BloomThreshold`, of a picture as qxv_down_sample.glsl stores it: in `_SceneBloomColor` up
// to 1 and in `_EffectBloomColor` beyond, their alpha the strength. Pass 1 adds `_BloomTex`.
#pragma shader Hidden/QXV/Bloom
#pragma texture _BloomTex
#pragma pass
#pragma pass
#include "engine/render/image/blit.glsl"
#include "engine/render/image/bright.glsl"

#ifdef FRAGMENT
uniform sampler2D _BloomTex;
uniform vec4 _SceneBloomColor;
uniform vec4 _EffectBloomColor;
uniform float _BloomThreshold;

void main()
{
    vec4 source = Source();
#if PASS == 0
    vec3 color = source.rgb / max(source.a, 1.0 / 32.0);
    vec3 effect = BrightPart(color, max(_BloomThreshold, 1.0));
    vec3 scene = BrightPart(color, _BloomThreshold) - effect;
    result = vec4(scene * _SceneBloomColor.rgb * _SceneBloomColor.a + effect * _EffectBloomColor.rgb * _EffectBloomColor.a,
                  1.0);
#else
    result = source + vec4(2.0 * textureLod(_BloomTex, imageUv, 0.0).rgb, 0.0);
#endif
}
#endif
