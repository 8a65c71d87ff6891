// Turns the hue by `_Hue` degrees and multiplies saturation, contrast and brightness; then `_LutTex` by the share
// `_LutScale`.
#pragma shader Hidden/QXV/ColorGrading
#pragma keywords ENABLE_USECOLORADJUSTMENT ENABLE_USELUT
#pragma texture _LutTex
#include "engine/render/image/blit.glsl"
#include "engine/render/image/lookup.glsl"
#include "effects/image/color/hsv.glsl"

#ifdef FRAGMENT
uniform float _Hue, _Saturation, _Contrast, _Brightness;
uniform sampler2D _LutTex;
uniform float _LutScale;

void main()
{
    result = Source();
#ifdef ENABLE_USECOLORADJUSTMENT
    vec3 hsv = ToHsv(result.rgb) * vec3(1.0, _Saturation, _Brightness) + vec3(_Hue / 360.0, 0.0, 0.0);
    result.rgb = (FromHsv(hsv) - 0.5) * _Contrast + 0.5;
#endif
#ifdef ENABLE_USELUT
    result.rgb = mix(result.rgb, LookUp(_LutTex, result.rgb), _LutScale);
#endif
}
#endif
