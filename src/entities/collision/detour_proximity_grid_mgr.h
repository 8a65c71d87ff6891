#pragma once

#include "entities/collision/custom_collider_component.h"

#include <optional>

namespace entities {

enum class CampConsiderFlag
{
    IgnoreCamp,
    GetCampSameWithFinder,
    GetCampDifferentWithFinder   // and not camp 0
};

enum class QuerySelectEnemyType
{
    Default,
    AttackSelect,   // leaves out units with `cannotBeSelectByAttack`
    SkillSelect
};

/// A spatial hash of the listed unit colliders, for range and nearest-unit queries on the ground plane.
///
/// Cells are those of the last rebuild, up to 1/30 s ago; distances are exact. So a unit that has just entered other
/// cells can be missed. Results come cell by cell from the finder outwards, within a cell in the order of registration,
/// and never hold the finder.
class DetourProximityGridMgr
{
public:
    using Agent = CustomColliderComponent;

    static void Describe(ClassRecord<DetourProximityGridMgr>& c);
    static DetourProximityGridMgr& Instance();

    /// Both count from the next rebuild on.
    void AddAgent(Agent& agent);
    void RemoveAgent(Agent& agent);
    /// Once a frame; rebuilds when it is time.
    void Update(float dt);

    // A negative maximum is no limit.

    std::vector<Agent*> QueryNeighborComsWithCampConsiderFlag(Agent& agent, float queryRadius, CampConsiderFlag ccf,
                                                              int maxNeighborsCnt);
    std::vector<Agent*> QueryNeighborComsInRange(Agent& agent, float queryRadius, int maxNeighborsCnt);
    std::vector<script::LuaUInt64> QueryNeighborsWithCampConsiderFlag(Agent& agent, float queryRadius,
                                                                      CampConsiderFlag ccf, int maxNeighborsCnt);

    // The nearest among the first 10 units found, or the first 66 enemies; null for none. Scripts get its id, or "".

    Agent* QueryNearestNeighborInRange(Agent& agent, float queryRadius);
    Agent* QueryNearestEnemyInRange(Agent& agent, float queryRadius, QuerySelectEnemyType qseType);
    Agent* QueryNearestEnemyInRangeWithHeightLimit(Agent& agent, float queryRadius, float heightLimit,
                                                   QuerySelectEnemyType qseType);

    // The masks have a bit for each UnitType; the second query also heeds these two.

    static constexpr int FRIEND_UNIT_SHOWIF_FLAG = 28;
    static constexpr int ENEMY_UNIT_SHOWIF_FLAG = 29;
    bool QueryIfExistEnemyWithUnitTypeFlag(Agent& agent, float queryRadius, int unitTypeShowIfMask);
    bool QueryIfExistUnitWithUnitTypeFlag(Agent& agent, float queryRadius, int unitTypeShowIfMask);

    /// Squared distance on the ground plane; 0 when one is missing.
    static float Get2DDisSqr(const Agent* a, const Agent* b);
    /// The bucket of a cell.
    static std::uint32_t HashPos2(int x, int z);
    static std::uint32_t NextPow2(std::uint32_t v) { return std::bit_ceil(v); }

private:
    /// Columns and rows, both ends included.
    struct Cells
    {
        int x0, x1, z0, z1;

        /// Those that a rectangle on the ground touches; none for not-a-number and for a negative size.
        static std::optional<Cells> Around(const Vector3& center, float halfX, float halfZ);
        std::int64_t Count() const { return (std::int64_t(x1) - x0 + 1) * (std::int64_t(z1) - z0 + 1); }
    };
    /// An agent as the last rebuild found it.
    struct Placed
    {
        Handle<Agent> agent;
        Cells cells;
    };
    /// An agent in one cell.
    struct Item
    {
        int x, z;
        std::uint32_t placed;   // index in m_placed
    };

    void Rebuild();
    template <class Visit>
    void ForEachItem(Visit visit) const;

    // Both visit each agent of these cells once, in the same order, until `visit` returns false.
    template <class Visit>
    void WalkCells(const Cells& cells, Visit visit) const;
    template <class Visit>
    void WalkAgents(const Cells& cells, Visit visit);

    /// The result lasts until the next query.
    template <class Filter>
    const std::vector<Agent*>& QueryNeighborsInner(Agent& agent, float queryRadius, Filter passes, int maxNeighborsCnt);
    template <class Filter>
    Agent* Nearest(Agent& agent, float queryRadius, Filter passes, int maxNeighborsCnt);

    std::vector<Handle<Agent>> m_arrAgents;   // in the order of registration
    float m_fPassedTime = 0;                  // seconds since the last rebuild

    std::vector<Placed> m_placed;
    std::vector<Item> m_items;                   // bucket by bucket
    std::vector<std::uint32_t> m_bucketStarts;   // in m_items, and its end
    bool m_hasGiant = false;                     // an agent covers too many cells to have items

    std::vector<Agent*> m_found;                                     // both are scratch space of the queries
    std::vector<std::pair<std::uint64_t, std::uint32_t>> m_ranked;   // place in the spiral, index in m_placed
};

}   // namespace entities
