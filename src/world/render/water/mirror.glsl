// Shows the picture that a MirrorReflectionCSystem has drawn, times a colour. The fog is in that picture already.
#pragma shader Mirror
#pragma tag RenderType Opaque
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
    result = vec4(textureProj(_Ref, onScreen).rgb, 1.0) * _Color;
}
#endif
