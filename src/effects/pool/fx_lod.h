#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/particles/particle_system.h"

// What the root of an effect's template may carry.
namespace effects {

using namespace engine;

/// How long the effect lasts by itself. It ends an endless play that began while the template was loading.
class FxDuration final : public Component
{
public:
    static void Describe(ClassRecord<FxDuration>& c) { c.Field("duration", &FxDuration::duration); }

    float duration = 1;   // seconds
};

/// Which parts of an effect show at which effect level, and what the effect costs of the pool's budget.
class FxLOD final : public Component
{
public:
    static void Describe(ClassRecord<FxLOD>& c);

    enum class LodCostLevel
    {
        LOW = 1,
        NORMAL = 2,
        HIGH = 3
    };
    using Objects = std::vector<Handle<GameObject>>;

    LodCostLevel CostLevel() const { return _costLevel; }
    /// Also shows the parts of that level.
    void SetCostLevel(LodCostLevel level);

    /// On: shows the lists up to the threshold (1 low, 2 normal, 3 high; any other leaves them) and starts the particles
    /// anew. Off: hides all three lists and removes the particles.
    void TurnEnable(bool enable, int threshold);

    // For tools that fill the lists. Only objects that show or move something themselves are added, each once.
    static void LoadFxObjs(Objects& list, std::span<GameObject* const> selected);
    /// The root and all active objects below it.
    static void LoadFxObjInHierarchy(Objects& list, GameObject& root);
    void Reset();

    // An object in several lists follows the last.
    Objects high_gameobject;
    Objects normal_gameobject;
    Objects low_gameobject;

private:
    void Created() override;

    LodCostLevel _costLevel = LodCostLevel::HIGH;
    std::vector<Handle<ParticleSystem>> particleSystems;   // those that were active at the creation
};

}   // namespace effects
