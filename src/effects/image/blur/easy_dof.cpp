/*
 * Blurs the picture by its distance from the focus, in steps that pass their results on through
 * the source itself. WriteBlurSizes first stores each pixel's blur size in the source's alpha, and
 * the later passes work from that. At high resolution one blur pass then writes the destination;
 * otherwise the picture is shrunk to half, blurred, and joined with the sharp one. The material's
 * `_Offsets` is set anew for the steps, so each value must be set just before the Blit that needs
 * it.
 */
#include "effects/image/blur/easy_dof.h"

#include "engine/core/scene/game_object.h"

namespace effects {

namespace {

// These go to Blit as pass numbers, so they must match the order of the passes in the shader. The
// gaps are passes that aren't used here.
enum DofPass
{
    WriteSizes = 0,
    BlurNearSizes = 2,
    TakeNearSizes = 4,
    Shrink = 6,
    BlurCoarsely = 11,
    JoinCoarsely = 12,
    WriteSizesWithNear = 13,
    ShowSizes = 16,
    BlurFinely = 17,
    JoinFinely = 18
};

}   // namespace

void EasyDof::Describe(ClassRecord<EasyDof>& c)
{
    DescribeGameEffect(c);
    c.Field("visualizeFocus", &EasyDof::visualizeFocus);
    c.Field("focalLength", &EasyDof::focalLength);
    c.Field("focalSize", &EasyDof::focalSize);
    c.Field("aperture", &EasyDof::aperture);
    c.Field("focalTransform", &EasyDof::focalTransform);
    c.Field("maxBlurSize", &EasyDof::maxBlurSize);
    c.Field("highResolution", &EasyDof::highResolution);
    c.Field("blurType", &EasyDof::blurType);
    c.Field("blurSampleCount", &EasyDof::blurSampleCount);
    c.Field("nearBlur", &EasyDof::nearBlur);
    c.Field("foregroundOverlap", &EasyDof::foregroundOverlap);
}

void EasyDof::Created()
{
    cachedCamera = Object().Get<Camera>();
}

void EasyDof::Start()
{
    if (!GetShader())
        SetEnabled(false);
}

float EasyDof::FocalDistance01() const
{
    // Apply has made sure of the camera before this runs.
    const Camera& camera = *cachedCamera;
    if (focalTransform)
        return camera.WorldToViewport(focalTransform->Position()).z / camera.farPlane;
    // The near distance is taken off both the focus and the range: focus 10, near 1 and far 101
    // give 9 / 100 = 0.09. A focus transform is measured against the whole far distance instead.
    const Vector3 focus = Transform().Position() + Transform().Forward() * (focalLength - camera.nearPlane);
    return camera.WorldToViewport(focus).z / (camera.farPlane - camera.nearPlane);
}

void EasyDof::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    if (!cachedCamera && !(cachedCamera = Object().Get<Camera>()))
        return Blit(source, destination);
    // The limits are written back to the public fields, so scripts read the corrected values.
    aperture = std::max(aperture, 0.0f);
    maxBlurSize = std::max(maxBlurSize, 0.1f);
    focalSize = std::clamp(focalSize, 0.0f, 2.0f);
    // A pixel at full size is half as wide as one at half size, so the width doubles to blur
    // equally far.
    internalBlurWidth = maxBlurSize * (highResolution && !visualizeFocus ? 2 : 1);
    // Grows without bound towards aperture 1: 0 gives 0, 0.5 gives 1, and the cap of 0.999 gives
    // 999 in place of a division by zero.
    const float steepness = 1 / (1 - (aperture < 1 ? aperture : 0.999f)) - 1;
    material.SetVector("_CurveParams", {1, focalSize, steepness, FocalDistance01()});

    WriteBlurSizes(source, material);
    if (visualizeFocus)
        return Blit(source, destination, &material, ShowSizes);

    source.filter = TextureFilter::Bilinear;
    const float width = internalBlurWidth;
    // Medium and High share this pass. They differ only in how the half-size result is joined, so
    // at high resolution they look the same.
    const DofPass blur = blurSampleCount == BlurSampleCount::Medium || blurSampleCount == BlurSampleCount::High
                             ? BlurFinely
                             : BlurCoarsely;
    material.SetVector("_Offsets", {0, width, highResolution ? 0.025f : 0.1f, width});
    if (highResolution)
        return Blit(source, destination, &material, blur);

    const BorrowedTexture shrunk(source, 2, source.Format()), blurred(source, 2, source.Format());
    Blit(source, shrunk, &material, Shrink);
    Blit(*shrunk, blurred, &material, blur);
    material.SetTexture("_LowRez", blurred.Get());
    // Turns the width from half-size pixels into full ones: 1920 / 960 = 2, so a width of 2
    // becomes 4.
    material.SetVector("_Offsets",
                       Vector4{1, 1, 1, 1} * (static_cast<float>(source.Width() / blurred->Width()) * width));
    Blit(source, destination, &material, blurSampleCount == BlurSampleCount::High ? JoinFinely : JoinCoarsely);
}

void EasyDof::WriteBlurSizes(RenderTexture& picture, Material& material) const
{
    if (!nearBlur)
        return Blit(picture, picture, &material, WriteSizes);
    const BorrowedTexture near(picture, 2, picture.Format()), between(picture, 2, picture.Format());
    const float reach = internalBlurWidth * foregroundOverlap;
    Blit(picture, near, &material, TakeNearSizes);
    // The near sizes are spread vertically into one texture and then horizontally back into the
    // other, as a pass can't read the texture it writes.
    material.SetVector("_Offsets", {0, reach, 0, reach});
    Blit(*near, between, &material, BlurNearSizes);
    material.SetVector("_Offsets", {reach, 0, 0, reach});
    Blit(*between, near, &material, BlurNearSizes);
    material.SetTexture("_FgOverlap", near.Get());
    Blit(picture, picture, &material, WriteSizesWithNear);
    // The borrowed texture goes back when this method ends, so the material must not keep it.
    material.SetTexture("_FgOverlap", nullptr);
}

}   // namespace effects
