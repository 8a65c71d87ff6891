// Stands before a shader's own text in its variant NAME_camp, which draws nothing outside `_Area`: left, bottom, right
// and top as x and y of the world. See Shader::Find.
#pragma value _Area -1e9 -1e9 1e9 1e9

#ifdef VERTEX
out vec2 areaPlace;

void PlaceInArea(vec3 world)
{
    Place(world);
    areaPlace = world.xy;
}
#define Place PlaceInArea
#endif

#ifdef FRAGMENT
uniform vec4 _Area;
in vec2 areaPlace;
void UnclippedMain();

void main()
{
    UnclippedMain();
    if (any(lessThan(areaPlace, _Area.xy)) || any(greaterThan(areaPlace, _Area.zw)))
        discard;
}
#define main UnclippedMain
#endif
