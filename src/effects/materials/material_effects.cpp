#include "effects/materials/material_effects.h"

#include "effects/environment/instancee_render.h"
#include "effects/environment/lightmap_saving_data.h"
#include "effects/environment/shadow_rig.h"
#include "effects/environment/silhouettes.h"
#include "effects/environment/sky_environment.h"
#include "effects/materials/effect_tweens.h"
#include "effects/materials/material_color_setter.h"
#include "effects/materials/material_fx.h"
#include "effects/materials/player_material_animation.h"
#include "effects/materials/tween_shader_effect.h"
#include "effects/small/afterimages.h"
#include "effects/small/draw_order.h"
#include "effects/small/motions.h"
#include "effects/small/placeholders.h"
#include "effects/small/test_rigs.h"
#include "effects/small/texture_effects.h"
#include "script/known_object.h"

namespace effects {

namespace {

void AddTweenShaderEffect(Arguments& in, Results&)
{
    if (GameObject* object = script::KnownObject<GameObject>(in, 1))
        object->GetOrAdd<TweenShaderEffect>();
}

}   // namespace

void DescribeMaterialEffects(script::ScriptRegistry& r)
{
    r.Class<MaterialParameters>().Class<MaterialFxV2>().Class<MaterialFx>().Class<MaterialFxPlayer>();
    r.Class<TweenShaderEffect>().Class<ECTweenBeHurtEffect>().Class<ECTweenBlurEffect>().Class<ECTweenFastVignette>();
    r.Class<PlayerMaterialAnimation>().Class<MonsterColorData>().Class<MaterialColorSetter>();

    r.Class<CanYing>().Class<FadeInOut>().Class<UVAnim>().Class<AssistSpriteShaderaa>().Class<EffectTexture>();
    r.Class<ArtMaterialData>().Class<ArtMaterial>().Class<Fx_Bonus>().Class<AdjustMove>();
    r.Class<ParticleOrderLayerAuto>().Class<ParticleLayerControl>().Class<MeshRenderLayerControl>();
    r.Class<LodGroupCmp>().Class<EffectGrabHelper>().Class<SelfRotate>().Class<Delay>().Class<AccelerationMove>();
    r.Class<AutoRotationTool>().Class<EffectView>().Class<IWeaponTail>();

    r.Class<QXV2Env>().Class<AddProjector>().Class<FollowTarget>().Class<RenderShader>().Class<ShadowDistance>();
    r.Class<SilhouetteSwap>().Class<CreateHostPlayerVertsShadow>().Class<CreateElsePlayerVertsShadow>();
    r.Class<LightmapSavingData::TextureData>().Class<LightmapSavingData::RendererData>();
    r.Class<LightmapSavingData::DynamicLoadData>().Class<LightmapSavingData>().Class<InstanceeRender>();

    r.Table("GameUtil").Function("AddTweenShaderEffect", AddTweenShaderEffect);
}

}   // namespace effects
