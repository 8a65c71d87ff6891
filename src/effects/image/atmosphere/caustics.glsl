// Two patterns, laid on the world from above, light what faces up. Their scale is in repeats for each unit.
#pragma shader Lumen Crest/Caustics
#pragma texture ot_Pattern0
#pragma texture ot_Pattern1
#pragma value _Color 1 1 1 1
#include "engine/render/image/blit.glsl"
#include "engine/render/image/depth.glsl"

#ifdef FRAGMENT
uniform sampler2D ot_Pattern0, ot_Pattern1;
uniform vec4 ot_Pattern0_ST, ot_Pattern1_ST;
uniform vec4 _Color;
uniform mat4 ot_InvViewProj;
uniform float ot_ZenithScalar;

void main()
{
    float depth = StoredDepth(imageUv);
    vec4 point = ot_InvViewProj * vec4(vec3(imageUv, depth) * 2.0 - 1.0, 1.0);
    vec3 world = point.xyz / point.w;
    vec3 facing = cross(dFdy(world), dFdx(world));
    float up = depth < 1.0 ? max(facing.y, 0.0) / max(length(facing), 1e-12) : 0.0;
    vec3 light = texture(ot_Pattern0, world.xz * ot_Pattern0_ST.xy + ot_Pattern0_ST.zw).rgb +
                 texture(ot_Pattern1, world.xz * ot_Pattern1_ST.xy + ot_Pattern1_ST.zw).rgb;
    result = Source() + vec4(0.5 * light * _Color.rgb * (up * ot_ZenithScalar), 0.0);
}
#endif
