// `_Unexplored`, `_Explored` or clear. `_MainTex` holds "visible" and "explored" twice: in red and green as they were, in
// blue and alpha as they are; `_BlendFactor` goes from the one to the other. Without a texture all is visible.
#pragma shader FogOfWar
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma value _BlendFactor 0
#pragma value _Unexplored 1 1 1 1
#pragma value _Explored 1 1 1 0.627
#pragma texture _MainTex
#pragma pass _SrcBlend 5 _DstBlend 10 _ZWrite 0 _Cull 0

#ifdef VERTEX
uniform vec4 _MainTex_ST;
out vec2 textureUv;

void main()
{
    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
uniform float _BlendFactor;
uniform vec4 _Unexplored;
uniform vec4 _Explored;
in vec2 textureUv;

void main()
{
    vec4 texel = texture(_MainTex, textureUv);
    vec2 seen = mix(texel.rg, texel.ba, _BlendFactor);
    result = mix(_Unexplored, _Explored, seen.g);
    result.a *= 1.0 - seen.r;
}
#endif
