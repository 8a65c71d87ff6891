// A profile's radial blur.
#pragma shader Hidden/Post/RadialBlur
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"

#ifdef FRAGMENT
uniform float _Amount;

void main() { result = Smeared(vec2(0.5), _Amount, 6); }
#endif
