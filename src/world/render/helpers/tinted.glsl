// A texture times `_MainColor`, blended, on both sides: throwing arcs and fences.
#pragma shader Tinted
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma keywords FOG
#pragma value _MainColor 1 1 1 1
#pragma texture _MainTex
#pragma pass _SrcBlend 5 _DstBlend 10 _ZWrite 0 _Cull 0

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform vec4 _MainColor;
out vec2 textureUv;
out vec4 tint;

void main()
{
    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = color * _MainColor;
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 textureUv;
in vec4 tint;

void main() { result = Fogged(texture(_MainTex, textureUv) * tint); }
#endif
