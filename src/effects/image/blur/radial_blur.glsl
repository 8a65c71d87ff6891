// Smears the picture towards a centre; radial.glsl tells its values.
#pragma shader Lumen Crest/ImageEffect_RadialBlur
#include "effects/image/blur/radial.glsl"

#ifdef FRAGMENT
void main() { result = RadiallyBlurred(); }
#endif
