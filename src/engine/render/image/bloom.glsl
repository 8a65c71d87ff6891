// The engine's own bloom.
#pragma shader Hidden/Bloom
#include "engine/render/image/bloom_pyramid.glsl"
