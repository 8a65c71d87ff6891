// Writes the normal in the world, brought to 0..1.
#pragma shader Velmorant/NormalsCopy

#ifdef VERTEX
out vec3 worldNormal;

void main()
{
    worldNormal = NormalToWorld(normal);
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
in vec3 worldNormal;

void main()
{
    result = vec4(normalize(worldNormal) * 0.5 + 0.5, 1.0);
}
#endif
