// Depth of field. The blur size, 0 to 1, travels in the alpha.
//
//     0, 13    write it, from the depth; 13 at least as large as in `_FgOverlap`
//     4, 2     take that of what is nearer than the focus; blur it along `_Offsets`
//     6        shrinks
//     11, 17   blur by it, with few and many samples; w of `_Offsets` is half the largest radius, in pixels
//     12, 18   join `_LowRez` with the sharp picture; 18 softens the step between them
//     16       shows it
//
// The numbers in between are not in use, and shrink too.
#pragma shader Hidden/Dof/EasyDOFMax
#pragma texture _LowRez
#pragma texture _FgOverlap
#pragma pass _AlphaOnly 1
#pragma passes 12
#pragma pass _AlphaOnly 1
#pragma passes 5
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"
#include "engine/render/image/depth.glsl"

#ifdef FRAGMENT
uniform sampler2D _LowRez;
uniform sampler2D _FgOverlap;
uniform vec4 _CurveParams;   // the largest size, the sharp range, the steepness, the focus as a share of the far plane
uniform vec4 _Offsets;

float BlurSize(float depth)
{
    return clamp(_CurveParams.z * abs(depth - _CurveParams.w) / (depth + 1e-5) - _CurveParams.y, 0.0, _CurveParams.x);
}

// Samples on a spiral. What is sharper than the middle counts less, so that it doesn't bleed into the blur behind it.
vec3 Disc(int samples)
{
    vec4 middle = SourceAt(imageUv);
    vec2 radius = 2.0 * middle.a * _Offsets.w * _MainTex_TexelSize.xy;
    vec4 sum = vec4(middle.rgb, 1.0);
    for (int i = 0; i < samples; ++i) {
        float turn = 2.39996 * float(i), away = sqrt((float(i) + 0.5) / float(samples));
        vec4 other = SourceAt(imageUv + radius * away * vec2(cos(turn), sin(turn)));
        sum += vec4(other.rgb, 1.0) * clamp((other.a + _Offsets.z) / (middle.a * away + 1e-4), 0.0, 1.0);
    }
    return sum.rgb / sum.a;
}

void main()
{
#if PASS == 0
    result = vec4(BlurSize(Depth01(imageUv)));
#elif PASS == 13
    result = vec4(max(BlurSize(Depth01(imageUv)), textureLod(_FgOverlap, imageUv, 0.0).a));
#elif PASS == 4
    float depth = Depth01(imageUv);
    result = vec4(depth < _CurveParams.w ? BlurSize(depth) : 0.0);
#elif PASS == 2
    result = max(Blurred(0.5 * _Offsets.xy), Source());
#elif PASS == 11
    result = vec4(Disc(5), 1.0);
#elif PASS == 17
    result = vec4(Disc(12), 1.0);
#elif PASS == 12 || PASS == 18
    vec4 sharp = Source();
#if PASS == 18
    vec2 way = sharp.a * _Offsets.xy * _MainTex_TexelSize.xy * 0.5;
    sharp.rgb = (sharp.rgb + SourceAt(imageUv + way).rgb + SourceAt(imageUv - way).rgb) / 3.0;
#endif
    result = vec4(mix(sharp.rgb, textureLod(_LowRez, imageUv, 0.0).rgb, smoothstep(0.0, 0.4, sharp.a)), 1.0);
#elif PASS == 16
    result = vec4(Source().aaa, 1.0);
#else
    result = SourceAt(imageUv);
#endif
}
#endif
