/*
 * Loads and drops the floor heights of a map and tests ways against special areas. The parsed data
 * stay in heightMap, m_floors points into them, and ECUtility is given the address of m_floors;
 * the three therefore have to change together, as SetHeightMap and ReleaseHeightMap do. The areas
 * are independent of the height map and survive its release.
 */
#include "world/scene/scene_terrain_height_mgr.h"

#include "foundation/maths/float_extension.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/ec_utility.h"

namespace world {

using foundation::ECUtility;

void SceneTerrainHeightMgr::SetHeightMap(const TextAsset* textAsset)
{
    if (!textAsset)
        return ReleaseHeightMap();
    try {
        // When Parse throws, nothing has been assigned yet, so the old data and the pointers into
        // them remain usable.
        heightMap = SceneTerrainHeightData::Parse(textAsset->text);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(std::string("floor-height file: ") + error.what());
    }
    m_floors.clear();
    // The loop variable must be a reference: the address of a copy would dangle after each pass.
    for (const FloorData& floor : heightMap->listOfFloorData)
        m_floors.push_back(&floor);
    ECUtility::SetFloorMap(&m_floors);
}

void SceneTerrainHeightMgr::ReleaseHeightMap()
{
    // Withdrawn before the floors are cleared, and only if this manager has a map to withdraw.
    if (heightMap)
        ECUtility::SetFloorMap(nullptr);
    m_floors.clear();
    heightMap.reset();
}

void SceneTerrainHeightMgr::Destroyed()
{
    ReleaseHeightMap();
    Singleton::Destroyed();
}

int SceneTerrainHeightMgr::AddSRA(const Vector3& leftTop, const Vector3& leftButtom, const Vector3& rightTop,
                                  const Vector3& rightButtom)
{
    constexpr auto flat = foundation::Vector3Extension::RemoveY;
    // The counter never goes back, so an id isn't reused after RemoveSRA.
    const int id = m_iSRAUniqueID++;
    listOfSRA[id] = {flat(leftTop), flat(leftButtom), flat(rightTop), flat(rightButtom), id};
    return id;
}

bool SceneTerrainHeightMgr::CrossWithAnyRect(const Vector3& startPoint, const Vector3& endPoint) const
{
    return std::ranges::any_of(listOfSRA, [&](const auto& entry) {
        const SpecialRectArea& area = entry.second;
        return CrossWithSeg(startPoint, endPoint, area.leftButtom, area.rightButtom) ||
               CrossWithSeg(startPoint, endPoint, area.leftTop, area.rightTop);
    });
}

bool SceneTerrainHeightMgr::CrossWithSeg(const Vector3& startPoint, const Vector3& endPoint, const Vector3& L,
                                         const Vector3& R)
{
    using foundation::FloatExtension;
    const Vector3 way = ECUtility::DistH(startPoint, endPoint);
    const Vector3 edge = ECUtility::DistH(L, R);
    const bool wayAlongZ = FloatExtension::IsZero(way.x), edgeAlongZ = FloatExtension::IsZero(edge.x);
    // Parallel lines don't cross, even when they coincide: (2, 0, 4) and (3, 0, 6) both have the
    // slope 2. Ways along z are compared by flag, as their slope would divide by zero.
    if (wayAlongZ == edgeAlongZ && (wayAlongZ || FloatExtension::IsEqual(way.z / way.x, edge.z / edge.x)))
        return false;

    auto separates = [](const Vector3& line, const Vector3& a, const Vector3& b) {
        return FloatExtension::Sign(Cross(line, a).y) != FloatExtension::Sign(Cross(line, b).y);
    };
    const Vector3 toLeft = ECUtility::DistH(startPoint, L), toRight = ECUtility::DistH(startPoint, R);
    // For a way from (0, 0) to (0, 10) in x and z and an edge from (-5, 5) to (5, 5), both angles
    // are 45 degrees and the sum is 90. With the edge behind the start, at z -5, it is 270.
    return separates(way, toLeft, toRight) && Angle(way, toLeft) + Angle(way, toRight) < 180 &&
           separates(edge, ECUtility::DistH(L, endPoint), ECUtility::DistH(L, startPoint));
}

void DescribeFloorHeights(script::ScriptRegistry& r)
{
    r.Class<SceneTerrainHeightMgr>();
    auto setMap = [](const ObjectRef& asset) {
        if (SceneTerrainHeightMgr* manager = SceneTerrainHeightMgr::Instance())
            manager->SetHeightMap(asset.As<TextAsset>());
    };
    r.Table("GameUtil")
        .Function("InitSceneTerrainHeightMap", setMap)
        .Function("ReleaseSceneTerrainHeightMap", [setMap] { setMap(nullptr); });
}

}   // namespace world
