/*
 * Three camera effects: a bloom, a colour adjustment, and a copy of the screen that shaders can
 * read. The bloom and the copy borrow textures in `Enabled`, at the screen size of that moment,
 * and give them back in `Disabled`. Between the two, their drawing steps first check that there
 * was something to borrow. The colour adjustment borrows nothing and only hands its settings to
 * its material.
 */
#include "effects/image/passes/render_pass_effects.h"

#include "engine/device/screen.h"

namespace effects {

namespace {

/// None while the screen has no size.
BorrowedTexture BorrowOfScreen(int divisor, int depthBits, RenderFormat format = RenderFormat::Default)
{
    if (Screen::Width() <= 0 || Screen::Height() <= 0)
        return {};
    // Keeps a divisor of 0 or less from reaching the division. A 1920 by 1080 screen with divisor
    // 2 gives 960 by 540.
    divisor = std::max(divisor, 1);
    return {Screen::Width() / divisor, Screen::Height() / divisor, depthBits, format};
}

}   // namespace

void QXV_HDRBloom::Describe(ClassRecord<QXV_HDRBloom>& c)
{
    DescribeShader(c, "gaussianBlurShader", &QXV_HDRBloom::gaussianBlur_Material);
    DescribeShader(c, "bloomShader", &QXV_HDRBloom::bloom_Material);
    DescribeShader(c, "downSampleShader", &QXV_HDRBloom::DownSample_Material);
    c.Field("threshold", &QXV_HDRBloom::threshold);
    // A property, not a plain field, so that setting it also updates `range`.
    c.Property(
        "bloomRange", [](QXV_HDRBloom& self) { return self.bloomRange; }, &QXV_HDRBloom::SetBloomRange);
    c.Field("sceneBloomColor", &QXV_HDRBloom::sceneBloomColor);
    c.Field("effectBloomColor", &QXV_HDRBloom::effectBloomColor);
    c.Field("range", &QXV_HDRBloom::range);
}

void QXV_HDRBloom::SetBloomRange(float value)
{
    bloomRange = value;
    // A `bloomRange` of 0 gives a blur radius of 1, and 4 gives 3.
    range = bloomRange * 0.5f + 1;
}

void QXV_HDRBloom::Enabled()
{
    // Works out `range` anew, so a value written straight into `range` lasts only until the next
    // enabling.
    SetBloomRange(bloomRange);
    downRT = BorrowOfScreen(2, 16);
    bloomRT = BorrowOfScreen(2, 16);
    tempRT1 = BorrowOfScreen(4, 16);
    tempRT2 = BorrowOfScreen(4, 16);
}

void QXV_HDRBloom::Disabled()
{
    for (BorrowedTexture* texture : {&downRT, &bloomRT, &tempRT1, &tempRT2})
        texture->GiveBack();
}

void QXV_HDRBloom::ImageStep(RenderTexture& source, const ImageTarget& destination)
{
    Material* blur = gaussianBlur_Material.Get();
    Material* bloom = bloom_Material.Get();
    Material* downSample = DownSample_Material.Get();
    // Testing `downRT` stands for all four, since a screen without size leaves them all empty. The
    // picture then passes through unchanged.
    if (!blur || !bloom || !downSample || !downRT)
        return Blit(source, destination);

    Blit(source, downRT, downSample, 0);
    bloom->SetColor("_SceneBloomColor", sceneBloomColor);
    bloom->SetColor("_EffectBloomColor", effectBloomColor);
    bloom->SetFloat("_BloomThreshold", threshold);
    Blit(*downRT, bloomRT, bloom, 0);

    blur->SetFloat("_BlurRadius", range);
    // `downRT` has served its purpose above and is now scratch space. Passes 0 and 1 form a pair
    // that ends in the texture it began with: one pair at half size, then two at quarter size.
    Blit(*bloomRT, downRT, blur, 0);
    Blit(*downRT, bloomRT, blur, 1);
    Blit(*bloomRT, tempRT1, downSample, 1);
    for (int turn = 0; turn < 2; ++turn) {
        Blit(*tempRT1, tempRT2, blur, 0);
        Blit(*tempRT2, tempRT1, blur, 1);
    }
    // Back to half size, over the earlier contents of `bloomRT`.
    Blit(*tempRT1, bloomRT, downSample, 1);

    bloom->SetTexture("_BloomTex", bloomRT.Get());
    // Starts from `source` again, which none of the blurring has touched.
    Blit(source, destination, bloom, 1);
}

void QXV_ColorGrading::Describe(ClassRecord<QXV_ColorGrading>& c)
{
    DescribeShader(c, "colorGradingShader", &QXV_ColorGrading::m_material);
    c.Field("useColorAdjustment", &QXV_ColorGrading::useColorAdjustment);
    c.Field("hue", &QXV_ColorGrading::hue);
    c.Field("saturation", &QXV_ColorGrading::saturation);
    c.Field("contrast", &QXV_ColorGrading::contrast);
    c.Field("brightness", &QXV_ColorGrading::brightness);
    c.Field("useLut", &QXV_ColorGrading::useLut);
    c.Field("lutScale", &QXV_ColorGrading::lutScale);
    c.Field("lutTex", &QXV_ColorGrading::lutTex);
}

void QXV_ColorGrading::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    material.SetKeyword("ENABLE_USECOLORADJUSTMENT", useColorAdjustment);
    material.SetFloat("_Hue", hue);
    material.SetFloat("_Saturation", saturation);
    material.SetFloat("_Contrast", contrast);
    material.SetFloat("_Brightness", brightness);
    // The keyword needs the wish, a texture and one that passes as a colour table; the null test
    // must stand before the dereference. Scale and texture are set either way.
    material.SetKeyword("ENABLE_USELUT", useLut && lutTex && IsColorTable(*lutTex));
    material.SetFloat("_LutScale", lutScale);
    material.SetTexture("_LutTex", lutTex);
    Blit(source, destination, &material);
}

void QXVScreenGain::Describe(ClassRecord<QXVScreenGain>& c)
{
    c.Field("downSample", &QXVScreenGain::downSample);
}

void QXVScreenGain::Enabled()
{
    // `downSample` is read only here, so a change takes hold at the next enabling.
    opaqueRT = BorrowOfScreen(downSample, 0, RenderFormat::RGB565);
}

void QXVScreenGain::Disabled()
{
    // The buffer leaves the camera before its target is given back; otherwise the camera would go
    // on drawing into a returned texture.
    opaqueBuffer.Detach();
    opaqueBuffer.Clear();
    // Another component may have put its own texture there, which must stay. The comparison needs
    // `opaqueRT`, so it comes before `GiveBack`.
    if (opaqueRT && Shader::Globals().GetTexture("_ScreenTex") == opaqueRT.Get())
        Shader::Globals().SetTexture("_ScreenTex", nullptr);
    opaqueRT.GiveBack();
}

void QXVScreenGain::BeforeDrawing(Camera& camera)
{
    if (!opaqueRT)
        return;
    // Recorded anew for each picture; without this the commands would pile up.
    opaqueBuffer.Clear();
    opaqueBuffer.SetTarget(*opaqueRT);
    opaqueBuffer.ClearTarget(true, Color::White());
    opaqueBuffer.Blit({}, *opaqueRT);
    opaqueBuffer.Attach(camera, CameraEvent::AfterOpaque);
    // Set now, but the copy is made only at `AfterOpaque`, so it suits what is drawn after that
    // point.
    Shader::Globals().SetTexture("_ScreenTex", opaqueRT.Get());
}

}   // namespace effects
