// Writes the distance from the camera, as a part of its far plane's, into red.
#pragma shader Velmorant/DepthCopy
#pragma value _FarPlane 1

#ifdef VERTEX
uniform float _FarPlane;
out float depth;

void main()
{
    vec3 world = ToWorld(position);
    depth = dot(world - cameraPosition.xyz, cameraForward.xyz) / _FarPlane;
    Place(world);
}
#endif

#ifdef FRAGMENT
in float depth;

void main()
{
    result = vec4(depth, 0.0, 0.0, 1.0);
}
#endif
