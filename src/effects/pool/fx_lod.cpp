/*
 * Shows and hides the parts of an effect by level. Tools fill the three lists, Created notes the
 * particle systems, and TurnEnable switches both; SetCostLevel goes through it too, with the cost
 * as the threshold. FxOne calls it when a play begins.
 */
#include "effects/pool/fx_lod.h"

#include "engine/animation/animation_player.h"
#include "engine/particles/trail_renderer.h"

namespace effects {

namespace {

void SetAllActive(const FxLOD::Objects& objects, bool active)
{
    // By index: the steps of what wakes may change the list.
    for (std::size_t i = 0; i < objects.size(); ++i) {
        if (GameObject* object = objects[i].Get())
            object->SetActive(active);
    }
}

}   // namespace

void FxLOD::Describe(ClassRecord<FxLOD>& c)
{
    c.Field("high_gameobject", &FxLOD::high_gameobject);
    c.Field("normal_gameobject", &FxLOD::normal_gameobject);
    c.Field("low_gameobject", &FxLOD::low_gameobject);
    c.Field("_costLevel", &FxLOD::_costLevel);
    c.Computed("costLevel", &FxLOD::CostLevel, &FxLOD::SetCostLevel);
    c.Method("TurnEnable", &FxLOD::TurnEnable);
    c.Method("Reset", &FxLOD::Reset);
}

void FxLOD::Created()
{
    const std::vector<ParticleSystem*> systems = Object().GetAllInChildren<ParticleSystem>();
    particleSystems.assign(systems.begin(), systems.end());
}

void FxLOD::SetCostLevel(LodCostLevel level)
{
    _costLevel = level;
    TurnEnable(true, static_cast<int>(level));
}

// Goes from the high list to the low one, so the lowest decides on an object in several. At
// threshold 1, an object in both high and low is hidden first and then shown.
void FxLOD::TurnEnable(bool enable, int threshold)
{
    if (!enable || (threshold >= 1 && threshold <= 3)) {
        SetAllActive(high_gameobject, enable && threshold >= 3);
        SetAllActive(normal_gameobject, enable && threshold >= 2);
        SetAllActive(low_gameobject, enable);
    }
    // Comes after the lists, as only systems that are active by now are started. When switching
    // off, inactive ones are cleared as well.
    for (const Handle<ParticleSystem>& system : particleSystems) {
        if (!system || (enable && !system->Object().IsActive()))
            continue;
        system->Clear(false);
        enable ? system->Play(false) : system->Stop(false);
    }
}

void FxLOD::LoadFxObjs(Objects& list, std::span<GameObject* const> selected)
{
    for (GameObject* object : selected) {
        const bool isPart = object && (object->Get<ParticleSystem>() || object->Get<MeshRenderer>() ||
                                       object->Get<AnimationPlayer>() || object->Get<TrailRenderer>());
        if (isPart && std::find(list.begin(), list.end(), Handle<GameObject>(object)) == list.end())
            list.push_back(object);
    }
}

// An inactive object ends the descent, so active ones below it aren't listed either.
void FxLOD::LoadFxObjInHierarchy(Objects& list, GameObject& root)
{
    // By the objects' own flags: those of a template are never active in the hierarchy.
    if (!root.IsActiveSelf())
        return;
    LoadFxObjs(list, std::array{&root});
    for (engine::Transform* child : root.Transform().Children())
        LoadFxObjInHierarchy(list, child->Object());
}

// Empties the lists only: the objects keep their state, and the noted systems and the cost stay.
void FxLOD::Reset()
{
    high_gameobject.clear();
    normal_gameobject.clear();
    low_gameobject.clear();
}

}   // namespace effects
