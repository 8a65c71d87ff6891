// Lines in one colour, which may fade near the camera and far from it. They are a pixel wide, or `_Thickness` world
// units: widened in the geometry stage (THICK_GEOMETRY), or from quads whose texture coordinates hold the line's other
// end and their side (THICK_VERTICES).
#pragma queue 2200
#pragma keywords NEAR_CLIP_FADE FAR_FADE
#pragma value _Color 1 1 1 1
#pragma value _Thickness 0.05
#pragma value _NearClip 25
#pragma value _FallOff 50
#pragma value _FarFadeDistance 500
#pragma value _FarFadeFallOff 50
#pragma value _ClockWise 0
#pragma value _LinePointBackRate 0
#include "grid/drawing/shaders/on_ground.glsl"
#pragma value _Cull 0

#ifndef FRAGMENT
uniform float _Thickness;

// From a point of a line to its edge.
vec3 HalfWidth(vec3 point, vec3 along)
{
    vec3 across = cross(along, TowardCamera(point));
    return across * (0.5 * _Thickness / max(length(across), 1e-12));
}
#endif

#if defined(VERTEX) && defined(THICK_GEOMETRY)
out vec3 end;
out vec3 up;

void main()
{
    end = ToWorld(position);
    up = GridUp();
}
#elif defined(VERTEX)
out vec3 world;

void main()
{
    world = ToWorld(position);
#ifdef THICK_VERTICES
    world += HalfWidth(world, ToWorld(uv.xyz) - world) * uv.w;
#endif
    gl_Position = OnGround(world, GridUp());
}
#endif

#ifdef GEOMETRY
layout(lines) in;
layout(triangle_strip, max_vertices = 4) out;
in vec3 end[];
in vec3 up[];
out vec3 world;

void main()
{
    for (int i = 0; i < 4; ++i) {
        world = end[i / 2] + HalfWidth(end[i / 2], end[1] - end[0]) * (i % 2 == 0 ? -1.0 : 1.0);
        gl_Position = OnGround(world, up[0]);
        EmitVertex();
    }
}
#endif

#ifdef FRAGMENT
uniform vec4 _Color;
uniform float _NearClip;
uniform float _FallOff;
uniform float _FarFadeDistance;
uniform float _FarFadeFallOff;
in vec3 world;

void main()
{
    result = _Color;
    float away = distance(world, cameraPosition.xyz);
#ifdef NEAR_CLIP_FADE
    result.a *= clamp((away - _NearClip) / _FallOff, 0.0, 1.0);
#endif
#ifdef FAR_FADE
    result.a *= 1.0 - clamp((away - _FarFadeDistance) / _FarFadeFallOff, 0.0, 1.0);
#endif
}
#endif
