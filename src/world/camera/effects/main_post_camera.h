/*
 * Declares a component that is only a set of references: handles to cameras and image effects, a
 * few assets and some plain settings. Describe offers them to scripts, and no method here reads or
 * changes them.
 */
#pragma once

#include "effects/image/atmosphere/caustics.h"
#include "effects/image/blur/captures.h"
#include "effects/image/blur/easy_dof.h"
#include "effects/image/blur/radial_blur.h"
#include "effects/image/color/hue_saturation_value.h"
#include "effects/image/color/mobile_bloom.h"
#include "effects/image/color/vignette.h"
#include "effects/materials/effect_tweens.h"
#include "engine/render/image/command_buffer.h"
#include "world/camera/effects/camera_adapter.h"

namespace world {

/// Tells scripts where the main camera's image effects are. All of it is authored; it never changes the picture.
class MainPostCamera final : public Component
{
public:
    static void Describe(ClassRecord<MainPostCamera>& c);

    // These do nothing; scripts still call them.
    void ShowBlurEffect() {}
    void AddBlurEffect(/* copyEffectCurve */) {}

    AssetRef<Shader> postShader;
    // This mask and the next are only stored; nothing in the class applies them to a camera.
    int PostCullMask = 0;
    int CullMask = 0;
    Handle<Camera> postCam;
    Handle<Camera> glowCam;
    Handle<Camera> cam;
    Handle<effects::ImageEffectRadialBlur> _blur;
    Handle<effects::Vignette> _vignette;
    Handle<effects::ImageEffectBloom> _bloom;
    Handle<effects::ImageEffectUIBlur> _uiblur;
    Handle<effects::ImageGrab> _Grab;
    Handle<effects::ImageEffectWiggleBlur> WiggleBlur;
    // Typed as the base class, so code that needs the particular effect has to find out its type
    // itself.
    Handle<Component> _BloomMax;
    Handle<Component> _TonemappingColorGrading;
    Handle<effects::CausticsImageEffect> _OceanCaustics;
    Handle<Component> _BloomOptimized;
    Handle<effects::ImageEffectsHueSaturationValue> _HueSaturationValue;
    Handle<Component> _ShadowsMidtonesHighlights;
    Handle<effects::EasyDof> _EasyDof;
    Handle<effects::ECTweenBlurEffect> blurEffectCom;
    Handle<CameraAdapter> _mainCameraAdapter;
    // The one data member that Describe leaves out.
    CommandBuffer cmd;
    AssetRef<RenderTexture> _rt;
    // A plain flag: setting it starts nothing in this class.
    bool EnableBossBattleEffect = false;
    Handle<Component> _BattleColorGrading;
};

}   // namespace world
