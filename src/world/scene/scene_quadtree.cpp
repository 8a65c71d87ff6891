/*
 * Connects scripts to the quadtree of the current map. Init builds a tree from the map's saved
 * list, Update passes on the focus and the game time, and the three queries flatten the leaves of
 * one set into entries or their numbers. The swap-out query also clears the queues, so the swap-in
 * queue has to be read before it: leaves can be queued and promoted in a single Update, and would
 * otherwise go unlisted.
 */
#include "world/scene/scene_quadtree.h"

#include "engine/core/frame.h"
#include "world/scene/map_dyn_load_saving_data.h"

namespace world {

namespace {

using LeafSet = const Quadtree::Leaves& (Quadtree::*)() const;

/// Of the current tree, if there is one.
template <class Visit>
void VisitOwned(LeafSet set, Visit visit)
{
    if (const Quadtree* tree = SceneQuadtree::Instance().Quadtree()) {
        for (const Quadtree::Leaf* leaf : (tree->*set)())
            std::ranges::for_each(leaf->OwnedObjects, visit);
    }
}

}   // namespace

void SceneQtreeeRendererData::Describe(ClassRecord<SceneQtreeeRendererData>& c)
{
    c.Constructor<>();
    c.Field("lightmapIndex", &SceneQtreeeRendererData::lightmapIndex);
    c.Field("lightmapScaleOffset", &SceneQtreeeRendererData::lightmapScaleOffset);
}

void SceneQuadtree::Describe(ClassRecord<SceneQuadtree>& c)
{
    c.StaticProperty("Instance", [] { return Permanent(Instance()); });
    c.Property("HasInited", &SceneQuadtree::HasInited);
    c.Static("Init", Init);
    c.Static("Update", Update);
    c.Static("GetHoldingLeavesObjs", GetHoldingLeavesObjs);
    c.Static("GetSwapInQueueObjs", GetSwapInQueueObjs);
    c.Static("GetSwapOutQueueObjs", GetSwapOutQueueObjs);
}

SceneQuadtree& SceneQuadtree::Instance()
{
    static SceneQuadtree m_instance;
    return m_instance;
}

bool SceneQuadtree::Init(GameObject& _Root, Vector3 /*_WorldPos*/, float _SwapInDist, float _SwapOutDist)
{
    const auto* map = _Root.Get<MapDynLoadSavingData>();
    if (!map)
        return false;
    const Vector2 min{map->minMapPos.x, map->minMapPos.z}, max{map->maxMapPos.x, map->maxMapPos.z};
    // The tree's constructor reads the threshold, so this comes first. The distances wait until
    // the tree exists, because the constructor can throw.
    SceneQtreeConfig::CellSizeThreshold = 32;
    auto tree = std::make_unique<world::Quadtree>(Rect{min.x, min.y, max.x - min.x, max.y - min.y});
    SceneQtreeConfig::CellSwapInDist = _SwapInDist;
    SceneQtreeConfig::CellSwapOutDist = _SwapOutDist;
    SceneQtreeConfig::SwapTriggerInterval = 2;
    SceneQtreeConfig::SwapProcessInterval = 3;

    for (int number = 0; const auto& entry : Elements(map->dynamicLoadDatas)) {
        // Missing and skipped entries are counted too, so that a number remains the place in the
        // list: after an entry and a gap, the next entry gets 3.
        ++number;
        if (entry && entry->objType != DYN_OBJ_TYPE::MAP_ANIM_ITEM) {
            tree->Receive(std::make_shared<SceneQtreeeUserData>(SceneQtreeeUserData{
                number, static_cast<int>(entry->objType), {entry->boundCenter, entry->boundSize / 2}}));
        }
    }
    // The new tree starts with empty sets; what the old one held is not reported as swapped out.
    SceneQuadtree& self = Instance();
    self.Min = min;
    self.Max = max;
    self.m_quadtree = std::move(tree);
    return true;
}

void SceneQuadtree::Update(Vector3 position)
{
    if (world::Quadtree* tree = Instance().Quadtree())
        tree->Update({position.x, position.z}, Time::Now());
}

std::vector<int> SceneQuadtree::GetHoldingLeavesObjs()
{
    std::vector<int> numbers;
    // An entry has at most one owning leaf, and the flags keep a leaf from being listed twice, so
    // each filed entry gives at most one number.
    VisitOwned(&world::Quadtree::GetHoldingLeaves, [&](const auto& entry) {
        if (entry->Type != static_cast<int>(DYN_OBJ_TYPE::NORNAL))
            numbers.push_back(entry->gridIndex);
    });
    return numbers;
}

std::vector<int> SceneQuadtree::GetSwapInQueueObjs()
{
    std::vector<int> numbers;
    VisitOwned(&world::Quadtree::GetSwapInQueue, [&](const auto& entry) { numbers.push_back(entry->gridIndex); });
    return numbers;
}

std::vector<Quadtree::UserData> SceneQuadtree::GetSwapOutQueueObjs()
{
    std::vector<world::Quadtree::UserData> entries;
    VisitOwned(&world::Quadtree::GetSwapOutQueue, [&](const auto& entry) { entries.push_back(entry); });
    // This must follow the copying, since it empties the queue just read. The shared pointers keep
    // the returned entries alive even after another Init replaces the tree.
    if (world::Quadtree* tree = Instance().Quadtree())
        tree->ClearAll();
    return entries;
}

void DescribeStreaming(script::ScriptRegistry& r)
{
    r.Class<SceneQtreeeUserData>().Class<SceneQtreeeRendererData>().Class<SceneQuadtree>();
}

}   // namespace world
