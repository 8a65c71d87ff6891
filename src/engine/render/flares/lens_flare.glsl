// A quad on the far plane. Pass 0 changes nothing: it is counted, to learn whether the light is hidden. Pass 1 adds the
// flare on top of everything.
#pragma shader Hidden/LensFlare
#pragma value _Place 0 0 0 0
#pragma value _Strength 1
#pragma texture _MainTex
#pragma pass _SrcBlend 0 _DstBlend 1 _ZWrite 0 _Cull 0
#pragma pass _DstBlend 1 _ZWrite 0 _Cull 0 _ZTest 8

#ifdef VERTEX
uniform vec4 _Place;   // the middle and half the size, in clip space
out vec2 flareUv;

void main()
{
    flareUv = position.xy * 0.5 + 0.5;
    gl_Position = vec4(_Place.xy + position.xy * _Place.zw, 1.0, 1.0);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform float _Strength;
in vec2 flareUv;

void main()
{
    vec4 flare = texture(_MainTex, flareUv);
    result = vec4(flare.rgb * flare.a * _Strength, 0.0);
}
#endif
