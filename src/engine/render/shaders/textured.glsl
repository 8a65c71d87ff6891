// A texture times a colour: the body of "Lit" and "Unlit".
#pragma tag RenderType Opaque
#pragma keywords FOG
#pragma value _Color 1 1 1 1
#pragma texture _MainTex

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform vec4 _Color;
out vec2 textureUv;
out vec4 shade;

void main()
{
    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    shade = color * _Color;
#ifdef LIT
    shade.rgb *= LightOn(NormalToWorld(normal));
#endif
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 textureUv;
in vec4 shade;

void main()
{
    result = Fogged(texture(_MainTex, textureUv) * shade);
}
#endif
