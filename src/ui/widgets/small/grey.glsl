// An image between grey (`_SaturationScale` 0) and its own colours (1), times `_Color1`.
#define FINISHED
#include "engine/quads/quads.glsl"
#pragma shader UI/Grey
#pragma value _SaturationScale 0
#pragma value _Color1 1 1 1 1

#ifdef FRAGMENT
uniform float _SaturationScale;
uniform vec4 _Color1;

vec4 Finished(vec4 color)
{
    vec3 grey = vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114)));
    return vec4(mix(grey, color.rgb, _SaturationScale), color.a) * _Color1;
}
#endif
