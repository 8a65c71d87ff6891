// "UI/Grey" for sprites whose alpha is a texture of its own.
#define ALPHA_TEXTURE
#include "ui/widgets/small/grey.glsl"
#pragma shader UI/Grey Alpha Texture
