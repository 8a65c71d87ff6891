/*
 * Enters the small components into the script registry, in chained calls with one entry for each
 * class. The classes are listed by hand, so a new component becomes known through this function
 * only when it gets its own entry here.
 */
#include "effects/small/small_effects.h"

#include "effects/small/afterimages.h"
#include "effects/small/draw_order.h"
#include "effects/small/motions.h"
#include "effects/small/placeholders.h"
#include "effects/small/test_rigs.h"
#include "effects/small/texture_effects.h"

namespace effects {

void DescribeSmallEffects(script::ScriptRegistry& r)
{
    r.Class<CanYing>().Class<FadeInOut>().Class<UVAnim>().Class<AssistSpriteShaderaa>().Class<EffectTexture>();
    r.Class<ArtMaterialData>().Class<ArtMaterial>().Class<Fx_Bonus>().Class<AdjustMove>();
    r.Class<ParticleOrderLayerAuto>().Class<ParticleLayerControl>().Class<MeshRenderLayerControl>();
    r.Class<LodGroupCmp>().Class<EffectGrabHelper>().Class<SelfRotate>().Class<Delay>().Class<AccelerationMove>();
    r.Class<AutoRotationTool>().Class<EffectView>().Class<IWeaponTail>();
}

}   // namespace effects
