// What the shaders of BuildingFadeInOut share: "Lit", gone at a `_DissolveFactor` of 0 and whole at 1.
#pragma value _DissolveFactor 1
uniform float _DissolveFactor;
#define COVERAGE _DissolveFactor
#include "engine/render/shaders/lit_surface.glsl"
