// Fog over the finished picture: by distance and height in pass 0, by distance in 1, by height in 2. As with the scene's
// own fog, the sky stays clear.
#pragma shader Lumen Crest/DepthFog
#pragma passes 3
#define OWN_VERTEX
#include "engine/render/image/blit.glsl"
#include "engine/render/image/depth.glsl"

#ifdef VERTEX
uniform mat4 _FrustumCornersWS;   // a row for each corner: from the camera to the far plane
out vec3 toFarPlane;

void main()
{
    PlaceImage();
    toFarPlane = transpose(_FrustumCornersWS)[int(position.z)].xyz;
}
#endif

#ifdef FRAGMENT
uniform vec3 _CameraWS;
uniform vec4 _HeightParams;     // the height, the camera's above it, 1 when the camera is in the layer, half the density
uniform float _DistanceParams;  // minus the start distance
uniform vec4 _SceneFogParams;   // densities of the squared and the exponential mode; slope and offset of the linear one
uniform vec2 _SceneFogMode;     // the mode, 1 for radial distance
uniform vec4 _FogColor;
in vec3 toFarPlane;

// The length of the way's part in the layer, each piece weighted by the density times its depth in there.
float ThroughLayer(vec3 way)
{
    float end = _CameraWS.y + way.y - _HeightParams.x;
    float crossing = min((1.0 - 2.0 * _HeightParams.z) * end, 0.0);
    return length(way) * _HeightParams.w *
           (crossing * crossing / max(abs(way.y), 1e-5) - _HeightParams.z * (end + _HeightParams.y));
}

void main()
{
    float depth = Depth01(imageUv);
    vec3 way = toFarPlane * depth;
    float fog = _DistanceParams;
#if PASS != 2
    fog += _SceneFogMode.y > 0.0 ? length(way) : depth * _CameraDepthRange.y;
#endif
#if PASS != 1
    fog += ThroughLayer(way);
#endif
    fog = max(fog, 0.0);
    float clear = _SceneFogMode.x == 1.0   ? fog * _SceneFogParams.z + _SceneFogParams.w
                  : _SceneFogMode.x == 2.0 ? exp2(-fog * _SceneFogParams.y)
                                           : exp2(-fog * fog * _SceneFogParams.x * _SceneFogParams.x);
    vec4 source = Source();
    result = vec4(mix(_FogColor.rgb, source.rgb, depth > 0.9999 ? 1.0 : clamp(clear, 0.0, 1.0)), source.a);
}
#endif
