/*
 * Makes a glow by passing the picture through two small borrowed textures in turn, then draws the
 * full picture with the result at hand as `_Bloom12`.
 */
#include "effects/image/color/mobile_bloom.h"

namespace effects {

void ImageEffectBloom::Describe(ClassRecord<ImageEffectBloom>& c)
{
    DescribeGameEffect(c);
    c.Field("_color", &ImageEffectBloom::_color);
    c.Field("intensity", &ImageEffectBloom::intensity);
    c.Field("colorMixBlend", &ImageEffectBloom::colorMixBlend);
    c.Field("EnableBloom", &ImageEffectBloom::EnableBloom);
}

void ImageEffectBloom::Start()
{
    EnableBloom = false;
    SetEnabled(false);
}

void ImageEffectBloom::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    const BorrowedTexture a(source, 4), b(source, 4);
    material.SetColor("_ColorMix", _color);
    // The 0 to 4 of `colorMixBlend` become 0 to 1, and an intensity of 0.35 becomes a threshold of
    // 0.65.
    material.SetVector("_Parameter", {colorMixBlend * 0.25f, 0, 0, 1 - intensity});
    Blit(source, a, &material, 1);
    // Two textures alternate, as a pass can't read the one it draws into.
    Blit(*a, b, &material, 2);
    Blit(*b, a, &material, 3);
    material.SetTexture("_Bloom12", a.Get());
    Blit(source, destination, &material, 4);
}

}   // namespace effects
