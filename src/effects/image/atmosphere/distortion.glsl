// Shifts the picture by red and green of `_MaskTex` times `_Intensity`, a share of its size.
#pragma shader Hidden/PPDistortion
#pragma texture _MaskTex
#include "engine/render/image/blit.glsl"

#ifdef FRAGMENT
uniform sampler2D _MaskTex;
uniform float _Intensity;

void main() { result = SourceAt(imageUv + textureLod(_MaskTex, imageUv, 0.0).rg * _Intensity); }
#endif
