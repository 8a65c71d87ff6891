/*
 * Draws the graded picture. Enabling the component makes the materials, the neutral table and the
 * working tables once; ImageStep then adds the bloom, picks a material by the tables, mask and
 * blends in use, fills it and draws. Blends are mixed beforehand in small tables, so their cost
 * doesn't grow with the picture. Without materials the picture is copied unchanged, and the next
 * enabling tries to make them again.
 */
#include "effects/image/grading/color_effect.h"

#include "engine/core/log.h"
#include "engine/render/image/bloom.h"

namespace effects {

namespace {

// A working table is a strip of 32 squares side by side, each 32 by 32, so 1024 by 32 pixels.
constexpr int lutSlices = 32;
constexpr int depthCurveSteps = 1024;

AssetRef<RenderTexture> MakeWorkingLut(const char* name)
{
    auto table = Make<RenderTexture>(lutSlices * lutSlices, lutSlices, 0);
    table->SetName(name);
    return table;
}

// The neutral table, which gives each colour back: red grows within a square, green with the row,
// blue from square to square. The pixel at x 37, y 31 has the steps 5, 31 and 1, which are stored
// as 41, 255 and 8.
AssetRef<Texture2D> MakeDefaultLut()
{
    std::vector<Color32> pixels;
    auto level = [](int step) { return static_cast<std::uint8_t>(step * 255 / (lutSlices - 1)); };
    for (int y = 0; y < lutSlices; ++y) {
        for (int x = 0; x < lutSlices * lutSlices; ++x)
            pixels.push_back({level(x % lutSlices), level(y), level(x / lutSlices), 255});
    }
    auto table = Make<Texture2D>(lutSlices * lutSlices, lutSlices, TextureFormat::RGB24, false, true);
    table->SetName("DefaultLut");
    table->SetPixels(pixels);
    return table;
}

/// Logs one that isn't.
bool IsValidLut(const AssetRef<Texture>& table)
{
    // None is valid, as the neutral table stands in for it.
    if (!table || IsColorTable(*table))
        return true;
    Log::Warning("[TessaryColor] Lut " + table->Name() + " has invalid dimensions.");
    return false;
}

bool HasMipLevels(const AssetRef<Texture>& table)
{
    // No table, or one that isn't a Texture2D, counts as having no further levels.
    const auto* picture = dynamic_cast<const Texture2D*>(table.Get());
    return picture && picture->LevelCount() > 1;
}

}   // namespace

void TessaryColorBase::Describe(ClassRecord<TessaryColorBase>& c)
{
    c.Field("Tonemapper", &TessaryColorBase::Tonemapper);
    c.Field("Exposure", &TessaryColorBase::Exposure);
    c.Field("LinearWhitePoint", &TessaryColorBase::LinearWhitePoint);
    c.Field("ApplyDithering", &TessaryColorBase::ApplyDithering);
    c.Field("QualityLevel", &TessaryColorBase::QualityLevel);
    c.Field("BlendAmount", &TessaryColorBase::BlendAmount);
    c.Field("LutTexture", &TessaryColorBase::LutTexture);
    c.Field("LutBlendTexture", &TessaryColorBase::LutBlendTexture);
    c.Field("MaskTexture", &TessaryColorBase::MaskTexture);
    c.Field("UseDepthMask", &TessaryColorBase::UseDepthMask);
    c.Field("DepthMaskCurve", &TessaryColorBase::DepthMaskCurve);
    c.Field("UseVolumes", &TessaryColorBase::UseVolumes);
    c.Field("ExitVolumeBlendTime", &TessaryColorBase::ExitVolumeBlendTime);
    c.Field("TriggerVolumeProxy", &TessaryColorBase::TriggerVolumeProxy);
    c.Field("VolumeCollisionMask", &TessaryColorBase::VolumeCollisionMask);
    c.Field("EffectFlags", &TessaryColorBase::EffectFlags);
    c.Field("sharedInstanceID", &TessaryColorBase::sharedInstanceID);
    c.Field("IsBloom", &TessaryColorBase::IsBloom);
    c.Field("Intensity", &TessaryColorBase::Intensity);
    c.Field("Threshold", &TessaryColorBase::Threshold);
    c.Field("Linear", &TessaryColorBase::Linear);
    c.Field("Diffusion", &TessaryColorBase::Diffusion);
    c.Field("softKnee", &TessaryColorBase::softKnee);
    c.Field("AutoExposureTexture", &TessaryColorBase::AutoExposureTexture);
    c.Method("BlendTo", &TessaryColorBase::BlendTo);
    c.Method("VolumesBlendTo", &TessaryColorBase::VolumesBlendTo);
    c.Method("EnterVolume", &TessaryColorBase::EnterVolume);
    c.Method("ExitVolume", &TessaryColorBase::ExitVolume);
}

void TessaryColorBase::Enabled()
{
    if (!HasMaterials())
        MakeMaterials();
    if (HasMipLevels(LutTexture) || HasMipLevels(LutBlendTexture)) {
        Log::Error("[TessaryColor] Please disable \"Generate Mip Maps\" import settings on all LUT textures to avoid "
                   "visual glitches. Change Texture Type to \"Advanced\" to access Mip settings.");
    }
}

void TessaryColorBase::MakeMaterials()
{
    // In the order of MaterialKind, since the same index picks the shader's name and the
    // material's slot. ProcessOnly comes last, so HasMaterials can ask for that one alone.
    static constexpr const char* names[MaterialCount] = {"Base",      "Blend",          "Mask",       "MaskBlend",
                                                         "DepthMask", "DepthMaskBlend", "BlendCache", "ProcessOnly"};
    for (std::size_t kind = 0; kind < MaterialCount; ++kind) {
        const std::string name = names[kind];
        AssetRef<Shader> shader = Shader::Find("Hidden/Tessary Color/" + name);
        if (!shader) {
            // Drops the materials made so far, so that there is either the full set or none.
            m_materials = {};
            return Log::Error("[TessaryColor] Failed to initialize shaders. Please attempt to re-enable the Tessary "
                              "Color Effect component. If that fails, please reinstall Tessary Color.");
        }
        m_materials[kind] = Make<Material>(shader);
        m_materials[kind]->SetName(name + "Material");
    }
    m_blendCache = MakeWorkingLut("BlendCacheLut");
    midBlendLUT = MakeWorkingLut("MidBlendLut");
    m_defaultLut = MakeDefaultLut();
}

int TessaryColorBase::Pass(bool isHighRange) const
{
    // Each quality has a block of passes: the plain one first, then from 2 on four tone mappings
    // without dithering and four with it. Mobile with dithering and FilmicACES in high range is 18
    // + 2 + 4 + 3 = 27. Without high range neither setting counts. The clamp keeps a stored number
    // outside the enum from reaching another block.
    const int first = QualityLevel == GradingQuality::Mobile ? 18 : 0;
    return isHighRange ? first + 2 + (ApplyDithering ? 4 : 0) + std::clamp(static_cast<int>(Tonemapper), 0, 3) : first;
}

void TessaryColorBase::ImageStep(RenderTexture& source, const ImageTarget& destination)
{
    if (!HasMaterials())
        return Blit(source, destination);
    // Limited here as well as in the blends, because the fields are open to scripts and may have
    // changed since the last Update.
    BlendAmount = Clamp01(BlendAmount);
    Exposure = std::max(Exposure, 0.0f);
    Camera* camera = Object().Get<Camera>();
    // Has to live until the last Blit, which reads from it. It is empty without bloom or without
    // its material, and then the source itself is drawn.
    const BorrowedTexture TargetBloomRT = IsBloom ? Bloomed(source, camera) : BorrowedTexture();

    Material& material = ChooseMaterial();
    SetValues(material);
    if (&material != m_materials[ProcessOnly].Get())
        SetTables(material);
    Blit(TargetBloomRT ? *TargetBloomRT : source, destination, &material, Pass(camera && camera->highRange));
}

BorrowedTexture TessaryColorBase::Bloomed(RenderTexture& source, Camera* camera)
{
    Material* material = m_bloom.Get();
    if (!material)
        return {};
    if (camera)
        camera->projection.reset();
    Shader::Globals().SetFloat("_RenderViewportScaleFactor", 1);
    // The strength doubles, counted from -1, with each 10 of `Intensity`: 5 gives about 0.41 and
    // 30 gives 7.
    const BloomPyramid pyramid{.threshold = Threshold,
                               .softKnee = softKnee,
                               .diffusion = Diffusion,
                               .strength = std::exp2(Intensity / 10) - 1,
                               .tint = Linear,
                               .exposure = AutoExposureTexture.Get(),
                               .format = camera && camera->highRange ? RenderFormat::HighRange : RenderFormat::Default};
    BorrowedTexture bloomed(source, 1, pyramid.format);
    pyramid.Draw(source, bloomed, *material);
    return bloomed;
}

Material& TessaryColorBase::ChooseMaterial()
{
    // A baked mix counts as a table, even if the three fields below are all empty.
    bool isValid = true, hasTable = blendingFromMidBlend;
    for (const AssetRef<Texture>* table : {&LutTexture, &LutBlendTexture, &volumesLutBlendTexture}) {
        // This form has no short cut, so each table with a wrong size is logged. A single one is
        // enough to leave the tables out altogether.
        isValid &= IsValidLut(*table);
        hasTable |= bool(*table);
    }
    if (!hasTable || !isValid)
        return *m_materials[ProcessOnly];
    // The depth mask goes before the mask texture. Adding true moves on to the twin for blends:
    // Mask is 2, so MaskBlend is 3.
    const std::size_t kind = UseDepthMask ? DepthMask : MaskTexture ? Mask : Base;
    return *m_materials[kind + (IsTimedBlendOn() || volumesBlending)];
}

void TessaryColorBase::SetValues(Material& material)
{
    material.SetFloat("_Exposure", Exposure);
    // Of this curve only the white point is a field; the rest is fixed here.
    material.SetFloat("_ShoulderStrength", 0.22f);
    material.SetFloat("_LinearStrength", 0.3f);
    material.SetFloat("_LinearAngle", 0.1f);
    material.SetFloat("_ToeStrength", 0.2f);
    material.SetFloat("_ToeNumerator", 0.01f);
    material.SetFloat("_ToeDenominator", 0.3f);
    material.SetFloat("_LinearWhite", LinearWhitePoint);
    material.SetTexture("_MaskTex", MaskTexture);
    if (UseDepthMask) {
        RefreshDepthCurve();
        material.SetTexture("_DepthCurveLut", m_depthCurveLut);
    }
}

void TessaryColorBase::SetTables(Material& material)
{
    // The volume blend is mixed first, into a borrowed table, because the timed blend reads that
    // result while it writes the cache.
    if (volumesBlending && IsTimedBlendOn()) {
        const BorrowedTexture volumes(*m_blendCache, 1);
        MixVolumeTables(*volumes);
        MixTables(volumes.Get(), LutBlendTexture.Get(), BlendAmount, *m_blendCache);
    } else if (volumesBlending) {
        MixVolumeTables(*m_blendCache);
    } else if (IsTimedBlendOn()) {
        MixTables(LutTexture.Get(), LutBlendTexture.Get(), BlendAmount, *m_blendCache);
    } else {
        // The plain materials get their table under this name, the blending ones the cache under
        // the other. These branches therefore have to ask the same questions as ChooseMaterial, or
        // the chosen material would lack its table.
        return material.SetTexture("_RgbTex", LutTexture ? LutTexture.Get() : m_defaultLut.Get());
    }
    material.SetTexture("_RgbBlendCacheTex", m_blendCache);
}

void TessaryColorBase::MixVolumeTables(RenderTexture& into)
{
    // After a bake the blend starts from the baked mix, while `LutTexture` still holds the table
    // from before it.
    Texture* from = blendingFromMidBlend ? midBlendLUT.Get() : LutTexture.Get();
    MixTables(from, volumesLutBlendTexture.Get(), Clamp01(volumesBlendAmount), into);
}

// `into` must be neither `from` nor `to`, as both are read while it is drawn.
void TessaryColorBase::MixTables(Texture* from, Texture* to, float amount, RenderTexture& into)
{
    Material& material = *m_materials[BlendCache];
    material.SetFloat("_LerpAmount", amount);
    material.SetTexture("_RgbTex", from ? from : m_defaultLut.Get());
    material.SetTexture("_LerpRgbTex", to ? to : m_defaultLut.Get());
    Blit(*m_defaultLut, into, &material);
}

void TessaryColorBase::RefreshDepthCurve()
{
    auto isSame = [](const Curve::Key& a, const Curve::Key& b) {
        return a.time == b.time && a.value == b.value && a.inSlope == b.inSlope && a.outSlope == b.outSlope;
    };
    // Runs for each picture with a depth mask, so the curve is only sampled again when a key's
    // time, value or slope has changed.
    if (m_depthCurveLut && std::ranges::equal(m_depthCurveKeys, DepthMaskCurve.Keys(), isSame))
        return;
    m_depthCurveKeys = DepthMaskCurve.Keys();
    std::vector<std::byte> shares;
    // Step 0 reads the curve at 0 and step 1023 at exactly 1. The clamp is needed because a curve
    // can overshoot its keys, while a byte holds only 0 to 255.
    for (float step = 0; step < depthCurveSteps; ++step)
        shares.push_back(std::byte(Narrow<int>(Clamp01(DepthMaskCurve.Evaluate(step / (depthCurveSteps - 1))) * 255)));
    m_depthCurveLut = Make<Texture2D>(depthCurveSteps, 1, TextureFormat::Alpha8, false, true);
    m_depthCurveLut->SetName("DepthCurveLut");
    m_depthCurveLut->SetBytes(std::move(shares));
}

}   // namespace effects
