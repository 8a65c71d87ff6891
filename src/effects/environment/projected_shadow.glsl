// For a projector: darkens by `_ShadowIntensity` where the depth texture `_ShadowTex` holds a silhouette. `_FadeTex` lies
// over the whole box; its red times its alpha says how much of the shadow shows, and `_MaskIntensity` steepens that.
// What lies before a silhouette stays bright: a depth z in the box is `_ShadowDepth.x` z + `_ShadowDepth.y` there.
#pragma shader Lumen Crest/Shadow_pro
#pragma value _SrcBlend 0
#pragma value _DstBlend 3
#pragma value _ShadowIntensity 0.35
#pragma value _MaskIntensity 1
#pragma value _ShadowDepth 0 1
#pragma texture _ShadowTex
#pragma texture _FadeTex
#include "engine/render/projectors/projected.glsl"

#ifdef VERTEX
out vec3 place;

void main()
{
    vec3 world = ToWorld(position);
    place = InProjector(world);
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform highp sampler2D _ShadowTex;
uniform sampler2D _FadeTex;
uniform float _ShadowIntensity, _MaskIntensity;
uniform vec2 _ShadowDepth;
in vec3 place;

// 0 to 1. Depth textures are not filtered, so four texels are blended here: that is the soft edge.
float Covered(vec2 point)
{
    ivec2 size = textureSize(_ShadowTex, 0);
    vec2 texel = point * vec2(size) - 0.5, f = fract(texel);
    ivec4 at = clamp(ivec2(floor(texel)).xyxy + ivec4(0, 0, 1, 1), ivec4(0), size.xyxy - 1);
    vec4 depths = vec4(texelFetch(_ShadowTex, at.xy, 0).r, texelFetch(_ShadowTex, at.zy, 0).r,
                       texelFetch(_ShadowTex, at.xw, 0).r, texelFetch(_ShadowTex, at.zw, 0).r);
    vec4 covered = vec4(lessThan(depths, vec4(min(place.z * _ShadowDepth.x + _ShadowDepth.y, 1.0))));
    vec2 columns = mix(covered.xy, covered.zw, f.y);
    return mix(columns.x, columns.y, f.x);
}

void main()
{
    float shadow = IsInProjector(place) ? Covered(place.xy) : 0.0;
    if (shadow == 0.0)
        discard;
    vec4 fade = textureLod(_FadeTex, place.xy, 0.0);
    shadow *= min(fade.r * fade.a * max(_MaskIntensity, 1.0), 1.0) * _ShadowIntensity;
    result = vec4(vec3(1.0 - shadow), 1.0);
}
#endif
