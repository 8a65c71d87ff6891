/*
 * Registers the classes of a map's environment for scripts, among them the lightmap sets and the
 * instanced drawing, in a plain chain of calls.
 */
#include "effects/environment/environment_effects.h"

#include "effects/environment/instancee_render.h"
#include "effects/environment/lightmap_saving_data.h"
#include "effects/environment/shadow_rig.h"
#include "effects/environment/silhouettes.h"
#include "effects/environment/sky_environment.h"

namespace effects {

void DescribeEnvironmentEffects(script::ScriptRegistry& r)
{
    r.Class<QXV2Env>().Class<AddProjector>().Class<FollowTarget>().Class<RenderShader>().Class<ShadowDistance>();
    r.Class<SilhouetteSwap>().Class<CreateHostPlayerVertsShadow>().Class<CreateElsePlayerVertsShadow>();
    // The nested records are registered by calls of their own, ahead of LightmapSavingData.
    r.Class<LightmapSavingData::TextureData>().Class<LightmapSavingData::RendererData>();
    r.Class<LightmapSavingData::DynamicLoadData>().Class<LightmapSavingData>().Class<InstanceeRender>();
}

}   // namespace effects
