// What both warnings share: a texture times a colour, blended, within a sector of `_Angle` degrees.
#include "engine/render/shaders/transparent.glsl"
#pragma texture _MainTex
#pragma value _Color 1 1 1 1
#pragma value _Angle 360

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform float _Angle;
out vec2 textureUv;
out vec2 fromMiddle;        // the sector is centred on +y
flat out float leastCosine;

void PassOn(vec2 coordinates, vec2 proportions)
{
    textureUv = coordinates * _MainTex_ST.xy + _MainTex_ST.zw;
    fromMiddle = (coordinates - 0.5) * proportions;
    leastCosine = _Angle >= 360.0 ? -2.0 : _Angle > 0.0 ? cos(radians(_Angle) / 2.0) : 2.0;
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 textureUv;
in vec2 fromMiddle;
flat in float leastCosine;

vec4 Warning()
{
    vec4 color = texture(_MainTex, textureUv) * _Color;
    return vec4(color.rgb, fromMiddle.y >= leastCosine * length(fromMiddle) ? color.a : 0.0);
}
#endif
