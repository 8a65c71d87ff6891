/*
 * Makes the authored references and settings of the main camera's effects reachable by name. Each
 * one is registered under the same name as its member, so renaming a member here alone would
 * change what scripts and scenes have to ask for.
 */
#include "world/camera/effects/main_post_camera.h"

namespace world {

void MainPostCamera::Describe(ClassRecord<MainPostCamera>& c)
{
    using Self = MainPostCamera;
    c.Field("postShader", &Self::postShader);
    c.Field("PostCullMask", &Self::PostCullMask);
    c.Field("CullMask", &Self::CullMask);
    c.Field("postCam", &Self::postCam);
    c.Field("glowCam", &Self::glowCam);
    c.Field("cam", &Self::cam).Hidden();
    c.Field("_blur", &Self::_blur);
    c.Field("_vignette", &Self::_vignette);
    c.Field("_bloom", &Self::_bloom);
    c.Field("_uiblur", &Self::_uiblur);
    c.Field("_Grab", &Self::_Grab);
    c.Field("WiggleBlur", &Self::WiggleBlur);
    // Registered as a plain Component handle, like some others below, so its type doesn't tell
    // which effect it holds.
    c.Field("_BloomMax", &Self::_BloomMax);
    c.Field("_TonemappingColorGrading", &Self::_TonemappingColorGrading);
    c.Field("_OceanCaustics", &Self::_OceanCaustics);
    c.Field("_BloomOptimized", &Self::_BloomOptimized);
    c.Field("_HueSaturationValue", &Self::_HueSaturationValue);
    c.Field("_ShadowsMidtonesHighlights", &Self::_ShadowsMidtonesHighlights);
    c.Field("_EasyDof", &Self::_EasyDof);
    c.Field("blurEffectCom", &Self::blurEffectCom);
    c.Field("_mainCameraAdapter", &Self::_mainCameraAdapter);
    // The command buffer declared next to this member is not registered, so this description
    // doesn't expose it.
    c.Field("_rt", &Self::_rt).Hidden();
    c.Field("EnableBossBattleEffect", &Self::EnableBossBattleEffect);
    c.Field("_BattleColorGrading", &Self::_BattleColorGrading);
    // Both methods are empty; registering them keeps script calls by these names working.
    c.Method("ShowBlurEffect", &Self::ShowBlurEffect);
    c.Method("AddBlurEffect", &Self::AddBlurEffect);
}

}   // namespace world
