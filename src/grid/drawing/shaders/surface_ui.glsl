// A territory on a canvas: one colour, flat, on both sides.
#pragma shader Velmorant/Surface UI
#include "engine/render/shaders/transparent.glsl"
#pragma value _Color 1 1 1 1
#pragma value _Cull 0

#ifdef VERTEX
uniform vec4 _Color;
out vec4 shade;

void main()
{
    shade = color * _Color;
    Place(ToWorld(position));
    gl_Position.z = 0.0;
}
#endif

#ifdef FRAGMENT
in vec4 shade;

void main()
{
    result = shade;
}
#endif
