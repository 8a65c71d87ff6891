// A surface under the pointer, or one that is animated: `_Color`, fainter as `_FadeAmount` grows from 0 to 1.
#pragma shader Velmorant/Unlit Highlight Ground Texture
#pragma queue 2150
#pragma keywords VMR_TEX_HIGHLIGHT_ADDITIVE VMR_TEX_HIGHLIGHT_MULTIPLY VMR_TEX_HIGHLIGHT_COLOR VMR_TEX_HIGHLIGHT_SCALE
#pragma keywords VMR_TEX_DUAL_COLORS VMR_TRANSPARENT
#pragma value _Color 1 1 1 1
#pragma value _Color2 1 1 1 1
#pragma value _FadeAmount 0
#pragma value _Scale 1
#pragma texture _MainTex
#include "grid/drawing/shaders/on_ground.glsl"

#ifdef VERTEX
uniform float _Scale;
out vec2 textureUv;

void main()
{
    textureUv = uv.xy;
#ifdef VMR_TEX_HIGHLIGHT_SCALE
    textureUv = (textureUv - 0.5) * _Scale + 0.5;
#endif
    gl_Position = OnGround(ToWorld(position), GridUp());
}
#endif

#ifdef FRAGMENT
uniform vec4 _Color;
uniform vec4 _Color2;
uniform float _FadeAmount;
uniform sampler2D _MainTex;
in vec2 textureUv;

void main()
{
    vec4 picture = texture(_MainTex, textureUv);
    float strength = 1.0 - clamp(_FadeAmount, 0.0, 1.0);
#if defined(VMR_TEX_HIGHLIGHT_ADDITIVE)
    result = vec4(min(picture.rgb + _Color.rgb * strength, 1.0), picture.a * _Color.a);
#elif defined(VMR_TEX_HIGHLIGHT_MULTIPLY)
    result = vec4(picture.rgb * mix(vec3(1.0), _Color.rgb, strength), picture.a * _Color.a);
#elif defined(VMR_TEX_HIGHLIGHT_COLOR)
    result = vec4(mix(picture.rgb, _Color.rgb, strength), picture.a * _Color.a);
#elif defined(VMR_TEX_HIGHLIGHT_SCALE)
    result = picture * _Color * vec4(1.0, 1.0, 1.0, strength);
#elif defined(VMR_TEX_DUAL_COLORS)
    result = mix(_Color2, _Color, strength);
#else
    result = vec4(_Color.rgb, _Color.a * strength);
#endif
#ifndef VMR_TRANSPARENT
    // It is blended as itself plus what is there times its alpha.
    result = vec4(result.rgb * result.a, 1.0 - result.a);
#endif
}
#endif
