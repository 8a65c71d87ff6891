// Upright streaks that face the camera, `_Size` wide and long. A drop is a quad whose four vertices all lie at its middle;
// their texture coordinates, 0 or 1, say which corner each is.
#pragma shader Rain
#include "engine/render/shaders/transparent.glsl"
#pragma keywords FOG
#pragma value _Cull 0
#pragma value _Color 0.8 0.85 0.95 0.5
#pragma value _Size 0.04 0.9

#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _Size;
out vec2 corner;
out vec4 shade;

void main()
{
    vec3 middle = ToWorld(position);
    vec3 way = middle - cameraPosition.xyz;
    vec3 across = normalize(vec3(way.z + 1e-5, 0.0, -way.x));
    corner = uv.xy * 2.0 - 1.0;
    // A drop right before the lens would fill the picture.
    shade = vec4(_Color.rgb, _Color.a * smoothstep(0.5, 3.0, length(way)));
    Place(middle + (across * corner.x * _Size.x + vec3(0.0, corner.y * _Size.y, 0.0)) / 2.0);
}
#endif

#ifdef FRAGMENT
in vec2 corner;
in vec4 shade;

void main()
{
    vec2 inside = 1.0 - corner * corner;
    result = Fogged(vec4(shade.rgb, shade.a * inside.x * inside.y));
}
#endif
