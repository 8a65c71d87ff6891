// The grid is two flat arrays that a counting sort fills: an item for each cell that an agent covers, bucket by bucket.
//
// A query takes its columns in a spiral from the middle one (0, +1, -1, +2, ...), and in each the rows likewise. The
// first of an agent's cells that the spiral meets is therefore the one nearest to the middle in both axes. That tells,
// without any bookkeeping, whether an item is the agent's first, and gives the same order when a query is so wide that
// walking the agents is cheaper than walking its cells.

#include "entities/collision/detour_proximity_grid_mgr.h"

#include "entities/movement/motion.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace entities {

namespace {

using Grid = DetourProximityGridMgr;

// Must stay a power of two, since HashPos2 masks with the size less one.
constexpr std::uint32_t m_iBucketsSize = 4096;
constexpr float m_fCellSize = 6;
constexpr float m_fInvCellSize = 1 / m_fCellSize;
constexpr float ONE_UPDATE_TIME = 1.0f / 30;
// An agent that covers more cells than this switches the item arrays off for all queries until a
// rebuild without one.
constexpr std::int64_t maxCellsOfAgent = 1024;

int CellAt(float coordinate)
{
    constexpr float farthest = 1 << 28;   // sums and differences of cells stay within an int
    // Floor, not truncation, so that cells have the same size on both sides of zero: 13 lies in
    // cell 2, 5 in cell 0 and -1 in cell -1.
    return static_cast<int>(std::floor(std::clamp(coordinate * m_fInvCellSize, -farthest, farthest)));
}

/// One axis of a query's spiral.
struct Spiral
{
    // The shift rounds down for negative sums too, which At relies on: cells -6 to -3 have the
    // middle -5 and are met as -5, -4, -6, -3. Rounding towards zero would start at -4 and run out
    // of the range.
    Spiral(int first, int last) : middle((first + last) >> 1), count(last - first + 1) {}

    int At(int step) const { return step % 2 ? middle + (step + 1) / 2 : middle - step / 2; }
    std::uint64_t StepOf(int cell) const
    {
        // The inverse of At: with the middle 4, cell 6 is step 3 and cell 3 is step 2.
        return static_cast<std::uint64_t>(cell > middle ? 2 * (cell - middle) - 1 : 2 * (middle - cell));
    }
    /// Which of these cells it meets first.
    int FirstOf(int first, int last) const { return std::clamp(middle, first, last); }

    int middle;
    int count;
};

/// Half the size of the unit's bounding rectangle, along x and z.
Vector2 HalfExtent(const Grid::Agent& agent)
{
    if (agent.shapeType == foundation::ShapeType::Circle)
        return {agent.radius, agent.radius};
    // Adding the absolute shares of both sides bounds the turned rectangle: length 4 and width 2
    // at 45 degrees give 1.41 + 0.71 = 2.12 along each axis.
    const Vector3 along = agent.Transform().Forward() * (agent.length / 2);
    const Vector3 across = agent.Transform().Right() * (agent.width / 2);
    return {std::abs(along.x) + std::abs(across.x), std::abs(along.z) + std::abs(across.z)};
}

bool IsEnemy(const Grid::Agent& candidate, int ownCamp)
{
    // Camp 0 is nobody's enemy, not even for a finder of another camp.
    const int camp = candidate.CampMask();
    return camp != 0 && camp != ownCamp;
}

bool IsSelectableEnemy(const Grid::Agent& candidate, int ownCamp, QuerySelectEnemyType type)
{
    return IsEnemy(candidate, ownCamp) &&
           !(type == QuerySelectEnemyType::AttackSelect && candidate.cannotBeSelectByAttack);
}

bool HasBit(int mask, int bit)
{
    // The bit number is wrapped to 0..31 to keep the shift defined, so 33 tests bit 1.
    return static_cast<unsigned>(mask) >> (bit & 31) & 1;
}

bool IsOfTypes(const Grid::Agent& candidate, int mask)
{
    // A unit without an entity component has no type and matches no mask.
    return candidate.ECCom() && HasBit(mask, candidate.ECCom()->UnitType);
}

/// A nearest-unit query for scripts: the 8 bytes of the id, or none.
template <auto Query, class... A>
std::string NearestId(Grid& grid, Grid::Agent& agent, A... arguments)
{
    const Grid::Agent* found = (grid.*Query)(agent, arguments...);
    const std::uint64_t id = found ? found->ID() : 0;
    return {reinterpret_cast<const char*>(&id), found ? sizeof(id) : 0};
}

}   // namespace

void DetourProximityGridMgr::Describe(ClassRecord<Grid>& c)
{
    c.StaticProperty("Instance", &Grid::Instance);
    c.Method("QueryNeighborsWithCampConsiderFlag", &Grid::QueryNeighborsWithCampConsiderFlag);
    c.Method("QueryNearestNeighborInRange", NearestId<&Grid::QueryNearestNeighborInRange, float>);
    c.Method("QueryNearestEnemyInRange", NearestId<&Grid::QueryNearestEnemyInRange, float, QuerySelectEnemyType>);
    c.Method("QueryNearestEnemyInRangeWithHeightLimit",
             NearestId<&Grid::QueryNearestEnemyInRangeWithHeightLimit, float, float, QuerySelectEnemyType>);
}

Grid& DetourProximityGridMgr::Instance()
{
    // Never deleted, because colliders still unregister from their destructors, possibly while the
    // program ends.
    static Grid& grid = *new Grid;
    return grid;
}

void DetourProximityGridMgr::AddAgent(Agent& agent)
{
    // Queries find the agent only after the next Rebuild has placed it.
    m_arrAgents.emplace_back(&agent);
}

void DetourProximityGridMgr::RemoveAgent(Agent& agent)
{
    // Takes effect for queries with the next Rebuild too, as they read the placed agents and not
    // this list.
    std::erase(m_arrAgents, Handle<Agent>(&agent));
}

std::uint32_t DetourProximityGridMgr::HashPos2(int x, int z)
{
    // Unsigned, so that the products wrap around in a defined way. Different cells can share a
    // bucket; WalkCells tells them apart by comparing coordinates.
    return (static_cast<std::uint32_t>(x) * 73856093u ^ static_cast<std::uint32_t>(z) * 19349663u) &
           (m_iBucketsSize - 1);
}

std::optional<Grid::Cells> Grid::Cells::Around(const Vector3& center, float halfX, float halfZ)
{
    // An infinite half size passes, since CellAt clamps it, but NaN couldn't be turned into a
    // cell. A negative size that reverses the range is refused below.
    if (!IsFinite(center) || std::isnan(halfX) || std::isnan(halfZ))
        return std::nullopt;
    const Cells cells{CellAt(center.x - halfX), CellAt(center.x + halfX), CellAt(center.z - halfZ),
                      CellAt(center.z + halfZ)};
    return cells.x0 <= cells.x1 && cells.z0 <= cells.z1 ? std::optional(cells) : std::nullopt;
}

void DetourProximityGridMgr::Update(float dt)
{
    m_fPassedTime += dt;
    if (FloatExtension::IsLess(m_fPassedTime, ONE_UPDATE_TIME))
        return;
    // The surplus is dropped instead of carried over, so a long frame leads to one rebuild and not
    // to several in a row.
    m_fPassedTime = 0;
    Rebuild();
}

// Rebuild runs this twice and needs the same items in the same order both times. Because agents
// come in ascending order, they also stay in that order within a bucket.
template <class Visit>
void DetourProximityGridMgr::ForEachItem(Visit visit) const
{
    for (std::uint32_t placed = 0; placed < m_placed.size(); ++placed) {
        const Cells& cells = m_placed[placed].cells;
        for (int x = cells.x0; x <= cells.x1; ++x) {
            for (int z = cells.z0; z <= cells.z1; ++z)
                visit(Item{x, z, placed});
        }
    }
}

void DetourProximityGridMgr::Rebuild()
{
    m_placed.clear();
    m_hasGiant = false;
    // Must precede the loop, which dereferences each handle.
    std::erase(m_arrAgents, nullptr);
    for (const Handle<Agent>& agent : m_arrAgents) {
        const Vector2 half = HalfExtent(*agent);
        if (const std::optional<Cells> cells = Cells::Around(agent->Object().Position(), half.x, half.y)) {
            m_placed.push_back({agent, *cells});
            // 32 by 32 cells are just accepted, 33 by 33 (1089) are not.
            m_hasGiant |= cells->Count() > maxCellsOfAgent;
        }
    }
    m_items.clear();
    // Leaving the items empty is what steers the queries to WalkAgents: any query covers at least
    // one cell, which is more than no items. So the old bucket starts are never read.
    if (m_placed.empty() || m_hasGiant)
        return;

    // Counted two places further on and filled one further on, which leaves each bucket's start in its own place.
    m_bucketStarts.assign(m_iBucketsSize + 2, 0);
    // Say bucket 5 has two items, bucket 6 has one and the others none. Counting sets places 7 and
    // 8 to 2 and 1, and the sums turn places 6, 7 and 8 into 0, 2 and 3. Filling moves place 6 up
    // to 2 and place 7 to 3, so bucket 5 ends up as 0 to 2 and bucket 6 as 2 to 3.
    ForEachItem([&](const Item& item) { ++m_bucketStarts[HashPos2(item.x, item.z) + 2]; });
    std::partial_sum(m_bucketStarts.begin(), m_bucketStarts.end(), m_bucketStarts.begin());
    // The last sum is the number of all items.
    m_items.resize(m_bucketStarts.back());
    ForEachItem([&](const Item& item) { m_items[m_bucketStarts[HashPos2(item.x, item.z) + 1]++] = item; });
}

template <class Visit>
void DetourProximityGridMgr::WalkCells(const Cells& cells, Visit visit) const
{
    const Spiral columns(cells.x0, cells.x1), rows(cells.z0, cells.z1);
    for (int column = 0; column < columns.count; ++column) {
        for (int row = 0; row < rows.count; ++row) {
            const int x = columns.At(column), z = rows.At(row);
            const std::uint32_t bucket = HashPos2(x, z);
            for (std::uint32_t i = m_bucketStarts[bucket]; i < m_bucketStarts[bucket + 1]; ++i) {
                // Items of other cells with the same hash are passed over.
                if (m_items[i].x != x || m_items[i].z != z)
                    continue;
                const auto& [agent, own] = m_placed[m_items[i].placed];
                // An agent has an item in each cell that it covers; only the one that the spiral
                // meets first counts, so a visitor gets each agent once.
                if (columns.FirstOf(own.x0, own.x1) == x && rows.FirstOf(own.z0, own.z1) == z && !visit(agent.Get()))
                    return;
            }
        }
    }
}

template <class Visit>
void DetourProximityGridMgr::WalkAgents(const Cells& cells, Visit visit)
{
    const Spiral columns(cells.x0, cells.x1), rows(cells.z0, cells.z1);
    m_ranked.clear();
    for (std::uint32_t placed = 0; placed < m_placed.size(); ++placed) {
        const Cells& own = m_placed[placed].cells;
        const int x = columns.FirstOf(own.x0, own.x1), z = rows.FirstOf(own.z0, own.z1);
        // The clamped cell lies outside the query exactly when the agent shares no cell with it on
        // that axis.
        if (x >= cells.x0 && x <= cells.x1 && z >= cells.z0 && z <= cells.z1)
            m_ranked.emplace_back(columns.StepOf(x) << 32 | rows.StepOf(z), placed);
    }
    std::ranges::sort(m_ranked);
    for (const auto& [rank, placed] : m_ranked) {
        if (!visit(m_placed[placed].agent.Get()))
            return;
    }
}

template <class Filter>
const std::vector<Grid::Agent*>& Grid::QueryNeighborsInner(Agent& agent, float queryRadius, Filter passes,
                                                           int maxNeighborsCnt)
{
    // The buffer is shared by all queries: the returned reference holds until the next one, and a
    // filter must not start a query itself.
    m_found.clear();
    const Transform& finder = agent.Transform();
    const std::optional<Cells> cells = Cells::Around(finder.Position(), queryRadius, queryRadius);
    // Zero has to end here, because the count is compared only after a unit was added. A negative
    // number is never reached and so means no limit.
    if (!cells || maxNeighborsCnt == 0)
        return m_found;

    auto consider = [&](Agent* candidate) {
        // A candidate is null if it was destroyed after the last rebuild. The cells also date from
        // then, while the range test takes the current transforms.
        if (candidate && candidate != &agent && passes(*candidate) &&
            ECUtility::QueryCollideWithTargetInRange(finder, candidate->Transform(), *candidate, queryRadius))
            m_found.push_back(candidate);
        return std::ssize(m_found) != maxNeighborsCnt;
    };
    // Picks the cheaper walk: a radius of 63 around the origin spans cells -11 to 10, which makes
    // 484, so with fewer items than that the agents are walked.
    if (cells->Count() > std::ssize(m_items))
        WalkAgents(*cells, consider);
    else
        WalkCells(*cells, consider);
    return m_found;
}

template <class Filter>
Grid::Agent* DetourProximityGridMgr::Nearest(Agent& agent, float queryRadius, Filter passes, int maxNeighborsCnt)
{
    if (FloatExtension::IsLessOrEqual(queryRadius, 0))
        return nullptr;
    const std::vector<Agent*>& found = QueryNeighborsInner(agent, queryRadius, passes, maxNeighborsCnt);
    // Chooses among the units gathered up to the limit; at equal distance the one found first
    // wins.
    const auto nearest = std::ranges::min_element(found, {}, [&](Agent* other) { return Get2DDisSqr(&agent, other); });
    return nearest == found.end() ? nullptr : *nearest;
}

std::vector<Grid::Agent*> Grid::QueryNeighborComsWithCampConsiderFlag(Agent& agent, float queryRadius,
                                                                      CampConsiderFlag ccf, int maxNeighborsCnt)
{
    auto passes = [ccf, camp = agent.CampMask()](const Agent& candidate) {
        if (ccf == CampConsiderFlag::GetCampSameWithFinder)
            return candidate.CampMask() == camp;
        // The search for other camps leaves out camp 0, while the one for the same camp compares
        // plainly. Any other flag lets everyone through.
        return ccf != CampConsiderFlag::GetCampDifferentWithFinder || IsEnemy(candidate, camp);
    };
    // Returned by value, so the caller's list survives later queries.
    return QueryNeighborsInner(agent, queryRadius, passes, maxNeighborsCnt);
}

std::vector<Grid::Agent*> Grid::QueryNeighborComsInRange(Agent& agent, float queryRadius, int maxNeighborsCnt)
{
    return QueryNeighborComsWithCampConsiderFlag(agent, queryRadius, CampConsiderFlag::IgnoreCamp, maxNeighborsCnt);
}

std::vector<script::LuaUInt64> Grid::QueryNeighborsWithCampConsiderFlag(Agent& agent, float queryRadius,
                                                                        CampConsiderFlag ccf, int maxNeighborsCnt)
{
    std::vector<script::LuaUInt64> ids;
    for (const Agent* found : QueryNeighborComsWithCampConsiderFlag(agent, queryRadius, ccf, maxNeighborsCnt))
        ids.push_back(found->UUID());
    return ids;
}

Grid::Agent* DetourProximityGridMgr::QueryNearestNeighborInRange(Agent& agent, float queryRadius)
{
    auto anybody = [](const Agent&) { return true; };
    return Nearest(agent, queryRadius, anybody, 10);
}

Grid::Agent* Grid::QueryNearestEnemyInRange(Agent& agent, float queryRadius, QuerySelectEnemyType qseType)
{
    // No difference in height exceeds infinity, which turns the height test off.
    return QueryNearestEnemyInRangeWithHeightLimit(agent, queryRadius, std::numeric_limits<float>::infinity(), qseType);
}

Grid::Agent* Grid::QueryNearestEnemyInRangeWithHeightLimit(Agent& agent, float queryRadius, float heightLimit,
                                                           QuerySelectEnemyType qseType)
{
    auto passes = [&, camp = agent.CampMask(), height = agent.Object().Position().y](const Agent& candidate) {
        // The height needs its own test because the nearest unit is chosen by distance on the
        // ground plane. A difference equal to the limit still passes.
        return IsSelectableEnemy(candidate, camp, qseType) &&
               !FloatExtension::IsGreater(std::abs(candidate.Object().Position().y - height), heightLimit);
    };
    return Nearest(agent, queryRadius, passes, 66);
}

bool DetourProximityGridMgr::QueryIfExistEnemyWithUnitTypeFlag(Agent& agent, float queryRadius, int unitTypeShowIfMask)
{
    auto passes = [&](const Agent& candidate) {
        return IsEnemy(candidate, agent.CampMask()) && IsOfTypes(candidate, unitTypeShowIfMask);
    };
    // One match answers the question, so the walk stops there.
    return !QueryNeighborsInner(agent, queryRadius, passes, 1).empty();
}

bool DetourProximityGridMgr::QueryIfExistUnitWithUnitTypeFlag(Agent& agent, float queryRadius, int unitTypeShowIfMask)
{
    auto passes = [&](const Agent& candidate) {
        // The mask holds unit types and sides together: a unit needs the bit of its type and also
        // the one for friend or enemy. Camp 0 belongs to neither side.
        const int side = candidate.CampMask() == agent.CampMask() ? FRIEND_UNIT_SHOWIF_FLAG : ENEMY_UNIT_SHOWIF_FLAG;
        return candidate.CampMask() != 0 && IsOfTypes(candidate, unitTypeShowIfMask) &&
               HasBit(unitTypeShowIfMask, side);
    };
    return !QueryNeighborsInner(agent, queryRadius, passes, 1).empty();
}

float DetourProximityGridMgr::Get2DDisSqr(const Agent* a, const Agent* b)
{
    // Squared lengths order units just as lengths do and save the root.
    return a && b ? ECUtility::DistH(a->Object().Position(), b->Object().Position()).SquaredLength() : 0;
}

}   // namespace entities
