/*
 * Makes a halo around bright parts by shrinking the picture through borrowed textures and growing
 * it back. CameraBloom::Apply turns the component's fields into a BloomPyramid, whose Draw sets
 * the material's values first, then runs the passes from large to small and back, each result
 * being the next source. All passes share the one material, so the bloom texture is set anew
 * before each pass that adds it.
 */
#include "engine/render/image/bloom.h"

#include <array>
#include <cmath>

namespace engine {

namespace {

// Follows the sRGB curve below 1 and a plain power of 2.2 from there on; the two meet at 1, and
// 0.9 becomes about 0.79.
float GammaToLinearLight(float value)
{
    if (value <= 0.04045f)
        return value / 12.92f;
    return value < 1 ? std::pow((value + 0.055f) / 1.055f, 2.4f) : std::pow(value, 2.2f);
}

}   // namespace

float BloomPyramid::Levels(int longerSide) const
{
    // A longer side of 1920 with a diffusion of 5.5 gives log2(960) + 5.5 - 10, about 5.41: Draw
    // makes 5 levels and a sample scale of 0.91.
    const float levels = std::log2(static_cast<float>(std::max(longerSide / 2, 1))) + std::min(diffusion, 10.0f) - 10;
    return std::isfinite(levels) ? levels : 0;
}

void BloomPyramid::Draw(RenderTexture& source, const ImageTarget& destination, Material& material) const
{
    static const ShaderName autoExposureTex = "_AutoExposureTex", bloomTex = "_BloomTex", sampleScale = "_SampleScale",
                            thresholds = "_Threshold", params = "_Params", bloomIntensity = "_Bloom_Intensity",
                            bloomColor = "_Bloom_Color";
    const float levels = Levels(std::max(source.Width(), source.Height()));
    const auto count = static_cast<std::size_t>(std::clamp(std::floor(levels), 1.0f, float(MostLevels)));
    // The small addend keeps 0.25 / knee finite when softKnee is 0.
    const float linear = GammaToLinearLight(threshold), knee = linear * softKnee + 0.00001f;
    material.SetFloat(sampleScale, 0.5f + levels - std::floor(levels));
    material.SetVector(thresholds, {linear, linear - knee, knee * 2, 0.25f / knee});
    material.SetFloat(params, GammaToLinearLight(65472));
    material.SetTexture(autoExposureTex, exposure);

    std::array<BorrowedTexture, MostLevels> down;
    source.filter = TextureFilter::Bilinear;
    for (std::size_t level = 0; level < count; ++level) {
        RenderTexture& larger = level == 0 ? source : *down[level - 1];
        down[level] = BorrowedTexture(larger, 2, format);
        down[level]->SetName("_downsample" + std::to_string(level));
        Blit(larger, down[level], &material, level == 0 ? Prefilter4 : Downsample4);
    }

    BorrowedTexture halo = std::move(down[count - 1]);
    // The test counts down before the body runs, so with 3 levels the body sees 1, then 0, and
    // with a single level it is skipped.
    for (std::size_t level = count - 1; level-- > 0;) {
        BorrowedTexture up(*down[level], 1, format);
        up->SetName("_upsample" + std::to_string(level));
        material.SetTexture(bloomTex, down[level].Get());
        Blit(*halo, up, &material, UpsampleBox);
        halo = std::move(up);
    }

    material.SetFloat(bloomIntensity, strength);
    material.SetColor(bloomColor, tint);
    material.SetTexture(bloomTex, halo.Get());
    Blit(source, destination, &material, UpBloomBlent);
    // The borrowed halo ends with this function but the material lives on, so it must not keep the
    // texture.
    material.SetTexture(bloomTex, nullptr);
}

void CameraBloom::Describe(ClassRecord<CameraBloom>& c)
{
    c.Field("threshold", &CameraBloom::threshold);
    c.Field("softKnee", &CameraBloom::softKnee);
    c.Field("radius", &CameraBloom::radius);
    c.Field("intensity", &CameraBloom::intensity);
    c.Field("highQuality", &CameraBloom::highQuality);
}

void CameraBloom::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    material.SetKeyword("HIGH_QUALITY", highQuality);
    // A radius of 7 gives a diffusion of 10, the most that Levels uses.
    const BloomPyramid pyramid{.threshold = threshold,
                               .softKnee = softKnee,
                               .diffusion = radius + 3,
                               .strength = intensity,
                               .format = source.Format()};
    pyramid.Draw(source, destination, material);
}

}   // namespace engine
