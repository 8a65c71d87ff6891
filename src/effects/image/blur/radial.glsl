// The radial blur of two shaders. `_Params`: the share of the way to `_Center` that is smeared over, the number of
// samples, the width of the sharp middle (1 reaches halfway to the corners), how dark the corners get.
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"

#ifdef FRAGMENT
uniform vec2 _Center;
uniform vec4 _Params;

vec4 RadiallyBlurred()
{
    float away = length(imageUv - _Center) * 1.4142;   // 1 in the corners
    vec4 color = Smeared(_Center, _Params.x * clamp(2.0 * away - _Params.z, 0.0, 1.0), int(_Params.y));
    return vec4(color.rgb * max(1.0 - 0.35 * _Params.w * away * away, 0.0), color.a);
}
#endif
