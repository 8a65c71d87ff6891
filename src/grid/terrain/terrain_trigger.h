#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/physics/collider_events.h"
#include "engine/render/cameras/camera.h"

namespace grid {

using namespace engine;

/// What a terrain knows of the grid that lies on it. Both functions outlive the grid.
struct TerrainUser
{
    std::function<Camera*()> camera;
    std::function<void(bool)> setMouseIsOver;
};

/// Tells the grid when the pointer comes over the terrain and leaves it.
class TerrainTrigger final : public Component, public ColliderPointerEvents
{
public:
    static void Describe(ClassRecord<TerrainTrigger>&) {}

    /// Adds a collider of that class unless the object has one.
    template <class T>
    void Init(const TerrainUser& grid)
    {
        m_grid = grid;
        Object().GetOrAdd<T>();
    }

    /// Whether the pointer's ray meets the object, also behind other things.
    static bool IsUnderPointer(const GameObject& object, const Camera* camera);

private:
    void PointerEntered() override;
    void PointerLeft() override;

    TerrainUser m_grid;
};

}   // namespace grid
