// For what stands over the world: blended, hidden by nothing, and turned to the camera.
#pragma tag RenderType Overlay
#pragma value _SrcBlend 5
#pragma value _DstBlend 10
#pragma value _ZWrite 0
#pragma value _ZTest 8
#pragma value _Cull 0

#ifdef VERTEX
// Of the instance's matrix, along its x and y.
vec2 MatrixScale()
{
    return vec2(length(vec3(objectX.x, objectY.x, objectZ.x)), length(vec3(objectX.y, objectY.y, objectZ.y)));
}

// Places a vertex so many units to the screen's right and up from the instance. A matrix of scale zero shows nothing.
void PlaceFacing(vec2 way)
{
    mat4 rows = transpose(viewProjection);
    way *= sign(MatrixScale());
    Place(ToWorld(vec3(0.0)) + normalize(rows[0].xyz) * way.x + normalize(rows[1].xyz) * way.y);
}
#endif
