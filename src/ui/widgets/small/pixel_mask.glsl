// An image of which nothing shows outside a rectangle, in pixels from the screen's lower left.
#define FINISHED
#include "engine/quads/quads.glsl"
#pragma shader UI/Pixel Mask
#pragma value _MinX 0
#pragma value _MinY 0
#pragma value _MaxX 1e6
#pragma value _MaxY 1e6

#ifdef FRAGMENT
uniform float _MinX, _MinY, _MaxX, _MaxY;

vec4 Finished(vec4 color)
{
    vec2 inside = step(vec2(_MinX, _MinY), gl_FragCoord.xy) * step(gl_FragCoord.xy, vec2(_MaxX, _MaxY));
    return vec4(color.rgb, color.a * inside.x * inside.y);
}
#endif
