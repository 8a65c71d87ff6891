#pragma once

#include "engine/core/scene/game_object.h"
#include "script/script_registry.h"
#include "world/scene/quadtree.h"

namespace world {

/// A place in the lightmaps, for scripts to keep.
struct SceneQtreeeRendererData
{
    static void Describe(ClassRecord<SceneQtreeeRendererData>& c);

    int lightmapIndex = 0;
    Vector4 lightmapScaleOffset;
};

/// Tells scripts which entries of the current map's dynamic-load list to load and unload; it loads nothing itself.
/// Scripts call Update and the two queries of the queues in every frame, see sample/packages/lua/streaming.lua. Before
/// the first Init all lists are empty.
class SceneQuadtree
{
public:
    static void Describe(ClassRecord<SceneQuadtree>& c);
    static SceneQuadtree& Instance();

    /// Replaces the tree by one over the map. The distances are those of SceneQtreeConfig; the position is not used.
    /// Returns false without a MapDynLoadSavingData, and throws for an impossible extent; nothing changes then.
    static bool Init(GameObject& _Root, Vector3 _WorldPos, float _SwapInDist, float _SwapOutDist);
    /// Moves the focus.
    static void Update(Vector3 position);

    /// The numbers, from 1, of the entries that should be there, without those of the kind NORNAL.
    static std::vector<int> GetHoldingLeavesObjs();
    /// The numbers of those that have become wanted; they are listed for some seconds.
    static std::vector<int> GetSwapInQueueObjs();
    /// The entries that are no longer wanted, once. Also clears the queues, see Quadtree::ClearAll.
    static std::vector<world::Quadtree::UserData> GetSwapOutQueueObjs();
    static bool ReleaseAll() { return true; }

    bool HasInited() const { return m_quadtree != nullptr; }
    /// Null before the first Init.
    world::Quadtree* Quadtree() const { return m_quadtree.get(); }
    Rect Bound() const { return {Min.x, Min.y, Max.x - Min.x, Max.y - Min.y}; }

    // The map's corners: the world's x and z.
    Vector2 Min{-3000, -3000};
    Vector2 Max{3000, 3000};

private:
    std::unique_ptr<world::Quadtree> m_quadtree;
};

void DescribeStreaming(script::ScriptRegistry& r);

}   // namespace world
