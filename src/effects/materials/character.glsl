// For characters: a lit texture that can flash, glow at its rim, fade and show one cell of a sheet. It blends and writes
// depth, so it is drawn after the sky and the projectors. With the defaults it looks as "Lit" does.
#pragma shader Lumen Crest/Character
#pragma queue 2501
#pragma tag RenderType Opaque
#pragma keywords FOG LIGHTMAP ENABLE_CUSTOMLIGHT ENABLE_USEFOG
#pragma value _SrcBlend 5
#pragma value _DstBlend 10

// `_Tile` counts the cells of `_TileGrid` (columns, rows) row by row from the upper left.
#pragma texture _MainTex
#pragma value _Tile 0
#pragma value _TileGrid 1 1
#pragma texture _MaskTex
#pragma value _ColorR 1 1 1 1

// What TweenShaderEffect drives.
#pragma value _MainColor 1 1 1 1
#pragma value _Hit 1
#pragma value _Alphabias 1
#pragma value _FresnelColor 0 0 0 1
#pragma value _FresnelPower 2

// What MaterialFxPlayer drives; see MaterialParameters.
#pragma value _colDiffuse 1 1 1 1
#pragma value _colAmbient2 0 0 0 1
#pragma value _fDiffusePower 1
#pragma value _SpecularMultiple 0
#pragma value _colMtlSpecular 1 1 1 1
#pragma value _RimColor 0 0 0 1
#pragma value _RimSpecular 0
#pragma value _RimDiffuse 1
#pragma value _Roughness 0.5
#pragma value _colAniso 1 1 1 1
#pragma value _AnisoMultiple 0
#pragma value _SelfIlluminateColor 0 0 0 1
#pragma value _SelfIlluminated 0
#pragma value _colDiffuseFactor 1 1 1 1

#ifdef VERTEX
uniform vec4 _MainTex_ST;
uniform vec2 _TileGrid;
uniform float _Tile;
out vec4 textureUv;   // of the cell, and of the mask
out vec4 tint;
out vec3 lighting;
out vec3 worldNormal;
out vec3 toEye;
flat out vec3 toLight;

void main()
{
    vec2 grid = max(_TileGrid, 1.0);
    float tile = floor(_Tile + 0.5), row = floor((tile + 0.5) / grid.x);
    vec2 cell = vec2(tile - row * grid.x, grid.y - 1.0 - row);
    textureUv.zw = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    textureUv.xy = (textureUv.zw + cell) / grid;

    vec3 world = ToWorld(position);
    tint = color;
    worldNormal = NormalToWorld(normal);
    lighting = LightOn(worldNormal);
    bool isOrthographic = viewProjection[0].w == 0.0 && viewProjection[1].w == 0.0 && viewProjection[2].w == 0.0;
    toEye = isOrthographic ? -cameraForward.xyz : cameraPosition.xyz - world;
    toLight = ToMainLight();
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _MainTex, _MaskTex;
uniform vec4 _ColorR, _MainColor, _FresnelColor;
uniform float _Hit, _Alphabias, _FresnelPower;
uniform vec4 _colDiffuse, _colAmbient2, _colMtlSpecular, _RimColor, _colAniso, _SelfIlluminateColor, _colDiffuseFactor;
uniform float _fDiffusePower, _SpecularMultiple, _RimSpecular, _RimDiffuse, _Roughness, _AnisoMultiple, _SelfIlluminated;
in vec4 textureUv;
in vec4 tint;
in vec3 lighting;
in vec3 worldNormal;
in vec3 toEye;
flat in vec3 toLight;

vec3 Unit(vec3 v) { return v * inversesqrt(max(dot(v, v), 1e-12)); }

// 1 where the cosine is 1, and narrower with the sharpness. Close to pow(cosine, sharpness), and cheaper.
float Lobe(float cosine, float sharpness) { return cosine / max(sharpness - sharpness * cosine + cosine, 1e-4); }

// The round highlight, and the one that is stretched around the figure, as on hair.
vec3 Highlights(vec3 n, vec3 eye)
{
    vec3 halfway = Unit(eye + toLight);
    float sharpness = exp2(9.0 - 8.0 * clamp(_Roughness, 0.0, 1.0));
    float alongStrand = dot(Unit(vec3(0.0, 1.0, 0.0) - n * n.y), halfway);
    vec3 spot = _colMtlSpecular.rgb * _SpecularMultiple * Lobe(max(dot(n, halfway), 0.0), sharpness);
    vec3 band = _colAniso.rgb * _AnisoMultiple * Lobe(1.0 - alongStrand * alongStrand, sharpness);
    return (spot + band) * clamp(4.0 * dot(n, toLight), 0.0, 1.0);
}

void main()
{
    vec4 surface = texture(_MainTex, textureUv.xy) * tint * _MainColor;
    surface.rgb *= mix(vec3(1.0), _ColorR.rgb, texture(_MaskTex, textureUv.zw).r) * _colDiffuseFactor.rgb;
#ifdef LIGHTMAP
    vec3 light = BakedLight();
#else
    vec3 light = lighting;
#endif
    light = light * _colDiffuse.rgb * _fDiffusePower + _colAmbient2.rgb + _SelfIlluminated;

    vec3 n = Unit(worldNormal), eye = Unit(toEye);
    float edge = clamp(1.0 - dot(n, eye), 1e-4, 1.0);
    vec3 rim = _RimColor.rgb * edge * edge * (_RimDiffuse + _RimSpecular * max(dot(n, toLight), 0.0));
    vec3 lit = surface.rgb * light + Highlights(n, eye) + rim + _SelfIlluminateColor.rgb;
    vec3 fresnel = _FresnelColor.rgb * pow(edge, max(_FresnelPower, 0.0));
    result = Fogged(vec4(lit * _Hit + fresnel, clamp(surface.a * _Alphabias, 0.0, 1.0)));
}
#endif
