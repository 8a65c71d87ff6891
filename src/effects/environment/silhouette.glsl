// What a shadow camera draws its characters with. Only their depth matters.
#pragma shader Lumen Crest/Projector Shadow Create
#pragma tag ShadowPro Silhouette

#ifdef VERTEX
void main()
{
    Place(ToWorld(position));
}
#endif

#ifdef FRAGMENT
void main()
{
    result = vec4(1.0);
}
#endif
