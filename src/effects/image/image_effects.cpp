/*
 * Makes the image effects known to scripts and gives scripts functions that set up post-processing
 * on a camera. Classes and the `GameUtil` function go in through `DescribeImageEffects`, the other
 * functions through `DescribePostFunctions`. The functions keep no state of their own: they find
 * or add components on the object they are given, so a later call works on what an earlier one
 * left there.
 */
#include "effects/image/image_effects.h"

#include "effects/image/atmosphere/caustics.h"
#include "effects/image/atmosphere/depth_fog.h"
#include "effects/image/atmosphere/distortion.h"
#include "effects/image/blur/captures.h"
#include "effects/image/blur/easy_dof.h"
#include "effects/image/blur/post_effect_blur.h"
#include "effects/image/blur/radial_blur.h"
#include "effects/image/color/hue_saturation_value.h"
#include "effects/image/color/mobile_bloom.h"
#include "effects/image/color/vignette.h"
#include "effects/image/grading/color_effect.h"
#include "effects/image/grading/color_volume.h"
#include "effects/image/grading/render_mask.h"
#include "effects/image/passes/render_pass_effects.h"
#include "engine/assets/resources.h"
#include "entities/utils_for_lua.h"
#include "world/camera/main_camera.h"

namespace effects {

namespace {

void EnablePostBloom(bool on)
{
    const world::MainCamera* rig = world::MainCamera::Current();
    // Each link may be missing: the rig, its camera, the volume below it and, in the next test,
    // the profile. The call then does nothing.
    const PostVolume* volume = rig && rig->camera ? rig->camera->Object().GetInChildren<PostVolume>() : nullptr;
    if (volume && volume->profile)
        on ? volume->profile->AddBloom() : volume->profile->RemoveBloom();
}

PostLayer& AddPostLayer(GameObject& object)
{
    const Camera* camera = object.Get<Camera>();
    // Thrown before the layer is added, so a failed call leaves the object as it was.
    if (!camera)
        throw std::invalid_argument("post-processing needs a Camera, " + ToText(&object) + " has none");
    auto& layer = object.Add<PostLayer>();
    layer.volumeTrigger = &object.Transform();
    layer.volumeLayers = camera->layerMask;
    return layer;
}

void AddPostProcessingAsset(GameObject& camera, std::string_view profile)
{
    // A layer that is there already keeps its settings.
    if (!camera.Get<PostLayer>())
        AddPostLayer(camera);
    // With an inactive camera the search takes in inactive children too. Otherwise the volume
    // below such a camera would be missed and a second one made.
    PostVolume* volume = camera.GetInChildren<PostVolume>(!camera.IsActive());
    if (!volume)
        volume = &GameObject::Create("PostProcessVolume", &camera).Add<PostVolume>();
    // Done for a found volume as well as for a new one, so a repeated call swaps the profile
    // instead of adding a volume.
    volume->isGlobal = true;
    volume->profile = Resources::Load<PostProfile>(profile);
}

void AddUIPostProcessing(GameObject& camera)
{
    // `stopsNaN` is turned off only on a layer made here; an existing one isn't touched.
    if (!camera.Get<PostLayer>())
        AddPostLayer(camera).stopsNaN = false;
}

void AddPostSheenixAsset(GameObject& camera, std::string_view profile)
{
    camera.GetOrAdd<ScreenEnhancement>().profile = Resources::Load<EnhancementProfile>(profile);
}

// Either component may be missing, and neither is added.
void EnablePostProcessingAsset(GameObject& camera, bool isEnable)
{
    if (auto* layer = camera.Get<PostLayer>())
        layer->SetEnabled(isEnable);
    if (auto* enhancement = camera.Get<ScreenEnhancement>()) {
        enhancement->SetEnabled(isEnable);
        // Set on each call, even one that switches off, so a quality chosen elsewhere doesn't
        // outlast it.
        enhancement->quality = ScreenEnhancement::Quality::BestPerformance;
    }
}

void AddTessaryPostProcessing(GameObject* camera, float exposure, Texture* lut)
{
    if (!camera)
        return;
    // A repeated call overwrites the four settings below and leaves others, such as `IsBloom` and
    // `Diffusion`, as they are.
    auto& effect = camera->GetOrAdd<TessaryColorEffect>();
    effect.LutTexture = lut;
    effect.Tonemapper = Tonemapping::FilmicACES;
    effect.Exposure = exposure;
    effect.QualityLevel = GradingQuality::Mobile;
}

void EnableTessaryBloom(GameObject* camera, bool enable)
{
    // Adds nothing: without the effect from `AddTessaryPostProcessing`, or with a null camera, the
    // call has no result.
    if (auto* effect = camera ? camera->Get<TessaryColorEffect>() : nullptr)
        effect->IsBloom = enable;
}

void SetTessaryBloomDiffusion(GameObject* camera, float diffusion)
{
    if (auto* effect = camera ? camera->Get<TessaryColorEffect>() : nullptr)
        effect->Diffusion = diffusion;
}

void DescribePostUtils(ClassRecord<entities::UtilsForLua>& c)
{
    c.Static("AddPostProcessingAsset", AddPostProcessingAsset);
    c.Static("AddUIPostProcessing", AddUIPostProcessing);
    c.Static("AddPostSheenixAsset", AddPostSheenixAsset);
    c.Static("EnablePostProcessingAsset", EnablePostProcessingAsset);
    c.Static("AddTessaryPostProcessing", AddTessaryPostProcessing);
    c.Static("EnableTessaryBloom", EnableTessaryBloom);
    c.Static("SetTessaryBloomDiffusion", SetTessaryBloomDiffusion);
}

}   // namespace

void DescribeImageEffects(script::ScriptRegistry& r)
{
    r.Class<ImageEffectBloom>().Class<ImageEffectRadialBlur>().Class<ImageEffectWiggleBlur>();
    r.Class<Vignette>().Class<VignetteUpdater>().Class<ImageEffectsHueSaturationValue>();
    r.Class<ImageEffectUIBlur>().Class<ImageGrab>().Class<Ovik_post_effect_blur>();
    r.Class<QXV_HDRBloom>().Class<QXV_ColorGrading>().Class<QXVScreenGain>();
    r.Class<DepthFog>().Class<EasyDof>().Class<CausticsImageEffect>().Class<PPDistortion>().Class<PPDistortionNotice>();

    // Value types come before the types that hold them, and bases before the classes that name
    // them as `Parent`.
    r.Class<VolumeEffectFieldFlags>().Class<VolumeEffectComponentFlags>().Class<VolumeEffectFlags>();
    r.Class<VolumeEffectField>().Class<VolumeEffectComponent>().Class<VolumeEffect>().Class<VolumeEffectContainer>();
    r.Class<TessaryColorBase>().Class<TessaryColorEffect>();
    r.Class<TessaryColorVolumeBase>().Class<TessaryColorVolume>().Class<TessaryColorVolume2D>();
    r.Class<TessaryColorTriggerProxyBase>().Class<TessaryColorTriggerProxy>().Class<TessaryColorTriggerProxy2D>();
    r.Class<RenderLayer>().Class<TessaryColorRenderMaskBase>().Class<TessaryColorRenderMask>();

    r.Table("GameUtil").Function("EnablePostBloom", EnablePostBloom);
}

void DescribePostFunctions(script::ScriptRegistry& r)
{
    r.Extend<entities::UtilsForLua>(DescribePostUtils);
}

}   // namespace effects
