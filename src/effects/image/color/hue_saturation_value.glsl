// A triple adds x to the hue, and multiplies saturation and value by 1 + y and 1 + z. Pass 0 applies `_Master`; pass 1
// also each range's triple, on its hues; pass 2 is grey.
#pragma shader Hidden/Tintwise/Hue Saturation Value
#pragma passes 3
#include "engine/render/image/blit.glsl"
#include "effects/image/color/hsv.glsl"

#ifdef FRAGMENT
uniform vec3 _Master, _Reds, _Yellows, _Greens, _Cyans, _Blues, _Magentas;

vec3 Adjusted(vec3 hsv, vec3 triple) { return vec3(hsv.x + triple.x, hsv.yz * (1.0 + triple.yz)); }

// 1 at the hue of that sixth of the circle, 0 from its neighbours' on.
float Near(float hue, float sixth) { return max(1.0 - abs(mod(hue * 6.0 - sixth + 3.0, 6.0) - 3.0), 0.0); }

void main()
{
    vec4 source = Source();
#if PASS == 2
    result = vec4(vec3(Luminance(source.rgb)), source.a);
#else
    vec3 hsv = ToHsv(source.rgb);
#if PASS == 1
    vec3 triple = _Reds * Near(hsv.x, 0.0) + _Yellows * Near(hsv.x, 1.0) + _Greens * Near(hsv.x, 2.0) +
                  _Cyans * Near(hsv.x, 3.0) + _Blues * Near(hsv.x, 4.0) + _Magentas * Near(hsv.x, 5.0);
    hsv = Adjusted(hsv, triple * min(hsv.y * 10.0, 1.0));   // grey belongs to no range
#endif
    result = vec4(FromHsv(Adjusted(hsv, _Master)), source.a);
#endif
}
#endif
