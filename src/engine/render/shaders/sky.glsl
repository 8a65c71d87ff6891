// For SceneSettings::sky: a cube map all around, or the sky's colour without one. Fog doesn't reach it.
#pragma shader Sky
#pragma tag RenderType Background
#pragma texture _Cube

#ifdef VERTEX
out vec3 direction;

void main()
{
    vec3 world = ToWorld(position);
    direction = world - cameraPosition.xyz;
    Place(world);
}
#endif

#ifdef FRAGMENT
uniform samplerCube _Cube;
in vec3 direction;

void main()
{
    result = vec4(texture(_Cube, direction).rgb, 1.0);
}
#endif
