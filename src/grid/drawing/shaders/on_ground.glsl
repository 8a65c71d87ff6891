// What lies on the ground and must not sink into it. `_Offset` times `_OffsetDistance` is by how much, in the world, it
// counts as lower than it is (so below 0: higher). Only its depth changes, not its place in the picture.
#pragma tag RenderType Transparent
#pragma value _Offset -1
#pragma value _OffsetDistance 0.05
#pragma value _Coarseness 0
#pragma value _SrcBlend 5
#pragma value _DstBlend 10
#pragma value _ZWrite 0

#ifndef FRAGMENT
uniform float _Offset;
uniform float _OffsetDistance;
uniform float _Coarseness;   // how far the drawn ground may be from the true one, in halves of the picture's height

vec3 TowardCamera(vec3 world)
{
    bool isParallel = viewProjection[0][3] == 0.0 && viewProjection[1][3] == 0.0 && viewProjection[2][3] == 0.0;
    return isParallel ? -cameraForward.xyz : normalize(cameraPosition.xyz - world);
}

// `up`: the grid's, of length 1.
vec4 OnGround(vec3 world, vec3 up)
{
#ifdef VERTEX
    Place(world);   // for what else it sets: the variant that is clipped to an area needs that
#endif
    // Along the line of sight until it has risen that far: what stands on the ground is covered no higher than that.
    vec3 toward = TowardCamera(world);
    vec4 place = viewProjection * vec4(world, 1.0);
    float rise = -_Offset * _OffsetDistance;
    if (_Coarseness > 0.0) {
        vec3 y = vec3(viewProjection[0].y, viewProjection[1].y, viewProjection[2].y);
        rise = max(rise, _Coarseness * place.w / length(y));
    }
    float way = rise / max(abs(dot(toward, up)), 0.2);
    way = min(way, 0.5 * max(dot(world - cameraPosition.xyz, cameraForward.xyz), 0.0));
    vec4 pulled = viewProjection * vec4(world + toward * way, 1.0);
    if (place.w > 0.0 && place.z > -place.w)
        place.z = max(pulled.z / pulled.w, -1.0) * place.w;
    return place;
}
#endif

#ifdef VERTEX
vec3 GridUp()
{
    vec3 down = vec3(objectX.z, objectY.z, objectZ.z);
    return -down / max(length(down), 1e-12);
}
#endif
