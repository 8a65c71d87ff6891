#pragma once

#include "effects/image/grading/color_volume.h"
#include "engine/maths/curve.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/image/image_effect.h"

namespace effects {

enum class Tonemapping
{
    Disabled = 0,
    Photographic = 1,
    FilmicHable = 2,
    FilmicACES = 3
};

/// Both look the same.
enum class GradingQuality
{
    Mobile = 0,
    Standard = 1
};

/// Grades a camera's picture: bloom, exposure, tone mapping, then a colour table (see lookup.glsl).
///
/// Two blends may move the table at once. The volume blend goes from `LutTexture` to the table of the volume that wins,
/// or back to the one that the component had at its start, and takes the exposure and the effect sets along. When the
/// winner changes halfway, the blend either turns back, or its present mix is baked into a table from which the next one
/// starts. The timed blend (BlendTo) is laid over the result. Both are mixed into one small table, the blend cache, so the
/// picture itself is always looked up once. color_effect.cpp draws, color_blends.cpp advances the blends.
class TessaryColorBase : public ImageEffect
{
public:
    static void Describe(ClassRecord<TessaryColorBase>& c);

    /// Blends to another table, which then becomes `LutTexture`; none is the neutral one. Calls `finished` at the end.
    void BlendTo(Texture* target, float seconds, std::function<void()> finished);
    void VolumesBlendTo(Texture* target, float seconds);
    void EnterVolume(TessaryColorVolumeBase& volume);
    void ExitVolume(TessaryColorVolumeBase& volume);

    /// Of the grading shaders, see grade.glsl.
    int Pass(bool isHighRange) const;
    void ImageStep(RenderTexture& source, const ImageTarget& destination) override;

    Tonemapping Tonemapper = Tonemapping::Disabled;   // this and the dithering need a camera with `highRange`
    float Exposure = 1;                               // a factor
    float LinearWhitePoint = 11.2f;                   // what FilmicHable makes white
    bool ApplyDithering = false;
    GradingQuality QualityLevel = GradingQuality::Standard;
    float BlendAmount = 0;   // 0 to 1, from `LutTexture` to `LutBlendTexture`
    AssetRef<Texture> LutTexture;
    AssetRef<Texture> LutBlendTexture;
    AssetRef<Texture> MaskTexture;            // its red says how much of the table applies
    bool UseDepthMask = false;                // the curve says so instead
    Curve DepthMaskCurve{{{0, 1}, {1, 1}}};   // over the share of the far plane's distance

    bool UseVolumes = false;
    float ExitVolumeBlendTime = 1;                  // seconds
    Handle<engine::Transform> TriggerVolumeProxy;   // what enters volumes; none: the camera
    std::uint32_t VolumeCollisionMask = 0xffffffff;
    VolumeEffectFlags EffectFlags;
    std::string sharedInstanceID;   // components with the same one use each other's effect sets

    // See BloomPyramid.
    bool IsBloom = true;
    float Intensity = 10;   // 0 is none, 10 adds the halo once, 20 three times
    float Threshold = 1;
    Color Linear = Color::White();   // the tint
    float Diffusion = 5;
    float softKnee = 0.5f;
    AssetRef<Texture2D> AutoExposureTexture;

private:
    enum MaterialKind
    {
        Base,   // each of these three is followed by its twin for blends
        Blend,
        Mask,
        MaskBlend,
        DepthMask,
        DepthMaskBlend,
        BlendCache,
        ProcessOnly,
        MaterialCount
    };

    void Enabled() override;
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;
    bool WantsHighRange() const override { return true; }
    bool ReadsDepth() const override { return UseDepthMask; }

    void MakeMaterials();
    bool HasMaterials() const { return bool(m_materials[ProcessOnly]); }
    BorrowedTexture Bloomed(RenderTexture& source, Camera* camera);
    Material& ChooseMaterial();
    void SetValues(Material& material);
    void SetTables(Material& material);
    void RefreshDepthCurve();
    /// A missing table is the neutral one.
    void MixTables(Texture* from, Texture* to, float amount, RenderTexture& into);
    /// Where the volume blend stands now.
    void MixVolumeTables(RenderTexture& into);
    bool IsTimedBlendOn() const { return BlendAmount != 0 || blending; }

    void AdvanceTimedBlend();
    void UpdateProxy();
    void DropProxy();
    void SwitchVolumes();
    TessaryColorVolumeBase* WinningVolume();
    void TurnVolumeBlendBack(float seconds);
    void BakeVolumeBlend();
    /// The sets' and the exposure's present blend becomes where their next one starts.
    void KeepEffectBlend();
    void EndVolumeBlend();
    /// How far the sets and the exposure are: they start anew when the tables' blend turns back.
    float EffectAmount() const;

    std::array<AssetRef<Material>, MaterialCount> m_materials;
    EffectMaterial m_bloom{"Hidden/Tessary Color/BloomTessory"};
    AssetRef<RenderTexture> m_blendCache;
    AssetRef<RenderTexture> midBlendLUT;
    AssetRef<Texture2D> m_defaultLut;
    AssetRef<Texture2D> m_depthCurveLut;
    std::vector<Curve::Key> m_depthCurveKeys;   // from which that was made

    bool blending = false;
    float blendingTime = 0;
    float blendingTimeCountdown = 0;
    std::function<void()> onFinishBlend;

    bool volumesBlending = false;
    float volumesBlendingTime = 0;
    float volumesBlendingTimeCountdown = 0;
    AssetRef<Texture> volumesLutBlendTexture;
    float volumesBlendAmount = 0;
    AssetRef<Texture> worldLUT;
    Handle<TessaryColorVolumeBase> currentVolumeLut;
    bool blendingFromMidBlend = false;
    VolumeEffect worldVolumeEffects, currentVolumeEffects, blendVolumeEffects;
    float worldExposure = 1, currentExposure = 1, blendExposure = 1;
    float effectVolumesBlendAdjust = 0;                           // the tables' amount when the sets' was 0
    std::vector<Handle<TessaryColorVolumeBase>> enteredVolumes;   // the last one first
    Handle<TessaryColorTriggerProxyBase> actualTriggerProxy;
};

class TessaryColorEffect final : public TessaryColorBase
{
public:
    static void Describe(ClassRecord<TessaryColorEffect>& c) { c.Parent<TessaryColorBase>(); }
};

}   // namespace effects
