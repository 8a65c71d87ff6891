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
#ifdef REFLECTION
out vec3 mirrored;
#endif

void main()
{
    textureUv = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    shade = color * _Color;
#if defined(LIT) && !defined(LIGHTMAP)
    shade.rgb *= LightOn(NormalToWorld(normal));
#endif
    vec3 world = ToWorld(position);
#ifdef REFLECTION
    mirrored = reflect(world - cameraPosition.xyz, NormalToWorld(normal));
#endif
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex;
in vec2 textureUv;
in vec4 shade;
#ifdef REFLECTION
uniform float _Reflection;
in vec3 mirrored;
#endif

void main()
{
    vec4 surface = texture(_MainTex, textureUv) * shade;
#ifdef LIGHTMAP
    surface.rgb *= BakedLight();
#endif
#ifdef REFLECTION
    surface.rgb = mix(surface.rgb, Reflected(mirrored), clamp(_Reflection, 0.0, 1.0));
#endif
    result = Fogged(surface);
}
#endif
