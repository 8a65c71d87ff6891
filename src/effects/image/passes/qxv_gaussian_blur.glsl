// Blurs across in pass 0 and upwards in pass 1, twice `_BlurRadius` pixels far.
#pragma shader Hidden/QXV/GaussianBlur
#pragma pass
#pragma pass
#include "engine/render/image/blit.glsl"
#include "engine/render/image/blur.glsl"

#ifdef FRAGMENT
uniform float _BlurRadius;

void main() { result = Blurred(_BlurRadius * (PASS == 0 ? vec2(0.5, 0.0) : vec2(0.0, 0.5))); }
#endif
