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
// Neither does a mirrored view: water shows the characters without their HP.
void PlaceFacing(vec2 way)
{
    mat4 rows = transpose(viewProjection);
    vec3 ahead = rows[3].xyz == vec3(0.0) ? rows[2].xyz : rows[3].xyz;   // 0 in orthographic views
    bool isMirrored = dot(cross(rows[0].xyz, rows[1].xyz), ahead) < 0.0;
    way *= isMirrored ? vec2(0.0) : sign(MatrixScale());
    Place(ToWorld(vec3(0.0)) + normalize(rows[0].xyz) * way.x + normalize(rows[1].xyz) * way.y);
}
#endif
