// The picture `_MainTex` under the cover `_CoverTex` times `_CoverColor`, which shows by the alpha of `_Blend_Texture`.
#pragma shader Custom/GuaGuaLe/Mask_GuaGuaLe
#include "engine/render/shaders/transparent.glsl"
#pragma value _CoverColor 0.75 0.75 0.75 1
#pragma texture _MainTex
#pragma texture _CoverTex
#pragma texture _Blend_Texture

#ifdef VERTEX
out vec2 cardUv;

void main()
{
    cardUv = uv.xy;
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform sampler2D _CoverTex;
uniform sampler2D _Blend_Texture;
uniform vec4 _CoverColor;
in vec2 cardUv;

void main()
{
    vec4 cover = texture(_CoverTex, cardUv) * _CoverColor;
    result = mix(texture(_MainTex, cardUv), cover, texture(_Blend_Texture, cardUv).a);
}
#endif
