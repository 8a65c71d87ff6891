/*
 * Registers the effect classes for scripts and fills the script table GameUtil with helpers for
 * requesting and counting effects and for particle systems. DescribeEffects first lets the four
 * effect groups register themselves, then adds the classes around FxCacheMan and the table. The
 * table's functions ask for the FxCacheMan instance when they are called, not while they are
 * registered.
 */
#include "effects/effects.h"

#include "effects/environment/environment_effects.h"
#include "effects/image/image_effects.h"
#include "effects/materials/material_effects.h"
#include "effects/pool/fx_cache_man.h"
#include "effects/pool/fx_following_target.h"
#include "effects/pool/fx_instance.h"
#include "effects/pool/fx_lod.h"
#include "effects/small/small_effects.h"

namespace effects {

namespace {

GameObject* RequestFxObject(std::string_view name, int priority)
{
    // The request may give nothing, and the caller then gets null.
    FxOne* fx = FxCacheMan::Instance().RequestFx(name, priority);
    return fx ? &fx->Object() : nullptr;
}

void SetParticleSystemMaxPatricles(GameObject& object, int count)
{
    if (auto* system = object.Get<ParticleSystem>())
        system->maxParticles = count;
}

void MakeParticleSystemReplay(GameObject& object)
{
    // An object without a particle system is left as it is.
    if (auto* system = object.Get<ParticleSystem>()) {
        system->Simulate(0, false, true);
        system->Play(true);
    }
}

}   // namespace

void DescribeEffects(script::ScriptRegistry& r)
{
    DescribeImageEffects(r);
    DescribeMaterialEffects(r);
    DescribeSmallEffects(r);
    DescribeEnvironmentEffects(r);
    r.Class<FxLOD>().Class<FxDuration>().Class<FxFollowingTarget>();
    r.Class<FxOne>().Class<FxInstance>().Class<FxCache>().Class<FxCacheMan>();
    // Scripts reach these functions by the quoted names, so changing a spelling here breaks their
    // calls.
    r.Table("GameUtil")
        .Function("RequestFx", RequestFxObject, {"string"})
        .Function("GetCurFxNum", [] { return FxCacheMan::Instance().GetCurFxNum(); })
        .Function("GetFxNumInTypeOf", [](FxOneType type) { return FxCacheMan::Instance().GetFxNumInTypeOf(type); })
        .Function("PushFxoneType", [](FxOneType type) { FxCacheMan::Instance().PushFxoneType(type); })
        .Function("SetParticleSystemMaxPatricles", SetParticleSystemMaxPatricles)
        .Function("MakeParticleSystemReplay", MakeParticleSystemReplay);
}

}   // namespace effects
