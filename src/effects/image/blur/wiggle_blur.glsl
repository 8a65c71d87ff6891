// Pass 0 shifts the picture in moving waves, pass 1 is the blur of radial.glsl.
#pragma shader Lumen Crest/WiggleBlurImageEffect
#pragma pass
#pragma pass
#include "effects/image/blur/radial.glsl"

#ifdef FRAGMENT
uniform vec3 _ParamsWiggle;   // radians across the picture, the shift as a share of it, the phase

void main()
{
#if PASS == 0
    vec2 phase = imageUv.yx * _ParamsWiggle.x + _ParamsWiggle.z;
    result = SourceAt(imageUv + vec2(sin(phase.x), cos(phase.y)) * _ParamsWiggle.y);
#else
    result = RadiallyBlurred();
#endif
}
#endif
