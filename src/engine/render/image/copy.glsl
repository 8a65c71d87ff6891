// What Blit draws with when it has no material.
#pragma shader Hidden/Copy
#include "engine/render/image/blit.glsl"

#ifdef FRAGMENT
void main() { result = texture(_MainTex, imageUv); }
#endif
