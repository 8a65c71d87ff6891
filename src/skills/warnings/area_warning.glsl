// A warning on a flat mesh, seen from both sides. The sector lies about the texture's middle, centred on rising v.
#pragma shader Lumen Crest/AreaWarning
#pragma value _TintColor 1 1 1 1
#pragma value _Cull 0
#include "skills/warnings/area_warning_sector.glsl"

#ifdef VERTEX
void main()
{
    PassOn(uv.xy, vec2(1.0));
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform vec4 _TintColor;

void main()
{
    result = Warning() * _TintColor;
}
#endif
