#pragma once

#include "engine/assets/text_asset.h"
#include "foundation/containers/singleton.h"
#include "script/script_registry.h"
#include "world/scene/floor_data.h"

#include <map>
#include <optional>

namespace world {

/// A quadrilateral on the ground; its corners have y 0.
struct SpecialRectArea
{
    Vector3 leftTop;
    Vector3 leftButtom;
    Vector3 rightTop;
    Vector3 rightButtom;
    int id = -1;
};

/// Keeps the floor heights of the current map, which `ECUtility::GetNavMeshHeightInQ7` reads, and the special areas.
class SceneTerrainHeightMgr final : public foundation::Singleton<SceneTerrainHeightMgr>
{
public:
    static void Describe(ClassRecord<SceneTerrainHeightMgr>&) {}

    /// Parses a floor-height file (floor_data.h); null drops the map. Throws for a damaged file, and keeps the old map.
    void SetHeightMap(const TextAsset* textAsset);
    void ReleaseHeightMap();
    const std::optional<SceneTerrainHeightData>& HeightMap() const { return heightMap; }

    /// Returns the new area's id, which no other has had.
    int AddSRA(const Vector3& leftTop, const Vector3& leftButtom, const Vector3& rightTop, const Vector3& rightButtom);
    void RemoveSRA(int id) { listOfSRA.erase(id); }
    /// Whether the way crosses the bottom or the top edge of an area; the sides don't count.
    bool CrossWithAnyRect(const Vector3& startPoint, const Vector3& endPoint) const;
    /// Whether the way crosses the one from `L` to `R`, seen from above. A point on a line counts as right of it.
    static bool CrossWithSeg(const Vector3& startPoint, const Vector3& endPoint, const Vector3& L, const Vector3& R);

private:
    void Destroyed() override;

    std::optional<SceneTerrainHeightData> heightMap;
    foundation::FloorMap m_floors;   // those of `heightMap`
    int m_iSRAUniqueID = 0;
    std::map<int, SpecialRectArea> listOfSRA;
};

/// The class, and the functions of `GameUtil` that load and drop the map.
void DescribeFloorHeights(script::ScriptRegistry& r);

}   // namespace world
