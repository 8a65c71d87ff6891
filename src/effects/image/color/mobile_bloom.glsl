// A bloom at quarter size. Pass 1 keeps what is brighter than w of `_Parameter`, 2 and 3 blur along the axes, 4 adds
// `_Bloom12`, with `_ColorMix` mixed in by x. Pass 0 only shrinks.
#pragma shader Lumen Crest/MobileBloom
#pragma texture _Bloom12
#pragma passes 5
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"
#include "engine/render/image/bright.glsl"

#ifdef FRAGMENT
uniform sampler2D _Bloom12;
uniform vec4 _Parameter;
uniform vec4 _ColorMix;

void main()
{
#if PASS == 0
    result = Boxed(1.0);
#elif PASS == 1
    result = vec4(2.0 * BrightPart(Boxed(1.0).rgb, _Parameter.w), 1.0);
#elif PASS == 2
    result = Blurred(vec2(1.0, 0.0));
#elif PASS == 3
    result = Blurred(vec2(0.0, 1.0));
#else
    vec3 halo = textureLod(_Bloom12, imageUv, 0.0).rgb;
    result = Source() + vec4(mix(halo, _ColorMix.rgb * Brightness(halo), _Parameter.x), 0.0);
#endif
}
#endif
