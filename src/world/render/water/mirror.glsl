// Shows the picture that a MirrorReflectionCSystem has drawn, times a colour. That picture has its own fog, but not on
// its sky: without the fog on the way to it, a far lake would shine through.
#pragma shader Mirror
#pragma tag RenderType Opaque
#pragma keywords FOG ENABLE_USEFOG
#pragma value _Color 1 1 1 1
#pragma texture _Ref

#ifdef VERTEX
out vec3 onScreen;

void main()
{
    Place(ToWorld(position));
    onScreen = vec3((gl_Position.xy + gl_Position.w) / 2.0, gl_Position.w);
}
#endif

#ifdef FRAGMENT
uniform sampler2D _Ref;
uniform vec4 _Color;
in vec3 onScreen;

void main()
{
    result = Fogged(vec4(textureProj(_Ref, onScreen).rgb, 1.0) * _Color);
}
#endif
