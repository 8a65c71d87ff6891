// The band around blocked ground: its vertex colours, on both sides, over the territories' tints.
#pragma shader Q7/VMR_FrontierLine
#pragma queue 3500
#pragma value _Cull 0
#include "grid/drawing/shaders/on_ground.glsl"

#ifdef VERTEX
out vec4 shade;

void main()
{
    shade = color;
    gl_Position = OnGround(ToWorld(position), GridUp());
}
#endif

#ifdef FRAGMENT
in vec4 shade;

void main()
{
    result = shade;
}
#endif
