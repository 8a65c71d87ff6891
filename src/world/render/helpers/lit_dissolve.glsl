// "Lit" that can dissolve: under ENABLE_TRANSDISSOLVE more of it is gone as `_DissolveFactor` grows, four fifths at 1.
// `_trans_dissolve` tells scripts whether the keyword is on.
#pragma shader Lit/Dissolve
#pragma keywords ENABLE_TRANSDISSOLVE
#pragma value _DissolveFactor 0
#pragma value _trans_dissolve 0
#ifdef ENABLE_TRANSDISSOLVE
uniform float _DissolveFactor;
#define COVERAGE (1.0 - 0.8 * _DissolveFactor)
#endif
#include "engine/render/shaders/lit_surface.glsl"
