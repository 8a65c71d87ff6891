// A warning that a projector throws. The sector lies about the box's middle, centred on its up.
#pragma shader Lumen Crest/AreaWarningProjector
#include "engine/render/projectors/projected.glsl"
#include "skills/warnings/area_warning_sector.glsl"

#ifdef VERTEX
out vec3 inBox;

void main()
{
    vec3 world = ToWorld(position);
    mat3 rows = transpose(mat3(worldToProjector));
    inBox = InProjector(world);
    PassOn(inBox.xy, vec2(length(rows[1]) / length(rows[0]), 1.0));   // true angles in an oblong box, too
    Place(world);
}
#endif

#ifdef FRAGMENT
in vec3 inBox;

void main()
{
    result = Warning();
    result.a *= float(IsInProjector(inBox));
}
#endif
