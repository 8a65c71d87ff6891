// Level rings that grow to the width `_Size` and fade, `_Rate` times a second; each starts at a time of its own. The mesh
// is laid out as for "Rain".
#pragma shader RainSplash
#include "engine/render/shaders/transparent.glsl"
#pragma keywords FOG
#pragma value _Cull 0
#pragma value _Color 0.85 0.9 1 0.6
#pragma value _Size 0.4
#pragma value _Rate 2

#ifdef VERTEX
uniform vec4 _Color;
uniform float _Size;
uniform float _Rate;
out vec2 corner;
out vec4 shade;

void main()
{
    float age = fract(time.x * _Rate + dot(position.xz, vec2(7.31, 3.77)));
    corner = uv.xy * 2.0 - 1.0;
    shade = vec4(_Color.rgb, _Color.a * (1.0 - age));
    Place(ToWorld(position) + vec3(corner.x, 0.0, corner.y) * (_Size * age / 2.0));
}
#endif

#ifdef FRAGMENT
in vec2 corner;
in vec4 shade;

void main()
{
    float ring = max(1.0 - abs(length(corner) - 0.8) * 5.0, 0.0);
    result = Fogged(vec4(shade.rgb, shade.a * ring));
}
#endif
