// One colour, without light.
#pragma shader Unlit/Color
#pragma tag RenderType Opaque
#pragma keywords FOG
#pragma value _Color 1 1 1 1

#ifdef VERTEX
void main()
{
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
uniform vec4 _Color;

void main()
{
    result = Fogged(_Color);
}
#endif
