// A texture times the vertex colour, blended by its alpha, without light or fog: the body of "Sprites/Default" and
// "Custom/SFX/AlphaBlend".
#include "engine/render/shaders/transparent.glsl"
#pragma value _Color 1 1 1 1
#pragma value _DepthBias 0
#pragma texture _MainTex

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform vec4 _Color;
uniform float _DepthBias;   // of the depth range -1 to 1; a little lets it win against a surface that it lies in
out vec2 textureUv;
out vec4 shade;

void main()
{
    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    shade = color * _Color;
    Place(ToWorld(position));
    gl_Position.z -= _DepthBias * gl_Position.w;
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 textureUv;
in vec4 shade;

void main()
{
    result = texture(_MainTex, textureUv) * shade;
}
#endif
