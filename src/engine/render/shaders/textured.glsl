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
#ifdef _RIM_LIGHT_ON
out vec3 rimNormal;
out vec3 toEye;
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
#ifdef _RIM_LIGHT_ON
    rimNormal = NormalToWorld(normal);
    toEye = cameraPosition.xyz - world;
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
#if defined(_ALPHATEST_ON) || defined(CUTOUT)
uniform float _Cutoff;
#endif
#ifdef _RIM_LIGHT_ON
uniform float _RimLightPow;
in vec3 rimNormal;
in vec3 toEye;
#endif

#ifdef COVERAGE
// Sixteen steps between 0 and 1, spread evenly over every 4 by 4 pixels.
float Dither()
{
    ivec2 p = ivec2(gl_FragCoord.xy);
    int mixed = p.x ^ p.y;
    return (float((mixed & 1) * 8 + (p.y & 1) * 4 + (mixed & 2) + (p.y & 2) / 2) + 0.5) / 16.0;
}
#endif

void main()
{
    vec4 surface = texture(_MainTex, textureUv) * shade;
#ifdef COVERAGE
    if (Dither() > COVERAGE)
        discard;
#endif
#if defined(_ALPHATEST_ON) || defined(CUTOUT)
    if (surface.a < _Cutoff)
        discard;
#endif
#ifdef LIGHTMAP
    surface.rgb *= BakedLight();
#endif
#ifdef REFLECTION
    surface.rgb = mix(surface.rgb, Reflected(mirrored), clamp(_Reflection, 0.0, 1.0));
#endif
#ifdef _RIM_LIGHT_ON
    surface.rgb += pow(max(1.0 - dot(normalize(rimNormal), normalize(toEye)), 0.0001), _RimLightPow);
#endif
    result = Fogged(surface);
#ifdef _ALPHAPREMULTIPLY_ON
    result.rgb *= result.a;
#endif
}
#endif
