// The vertex colours times a colour, without light.
#pragma shader Colored
#pragma tag RenderType Opaque
#pragma keywords FOG
#pragma value _Color 1 1 1 1

#ifdef VERTEX
uniform vec4 _Color;
out vec4 vertexColor;

void main()
{
    vertexColor = color * _Color;
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
in vec4 vertexColor;

void main()
{
    result = Fogged(vertexColor);
}
#endif
