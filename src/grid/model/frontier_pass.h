#pragma once

#include "grid/geometry/connector.h"
#include "grid/model/cell_mesh.h"

namespace grid {

/// A cell side between two groups, or between a group and nothing.
struct Frontier
{
    int side;
    int cell;    // the later of the two
    int other;   // the earlier; -1 at the grid's edge and beside a cell that doesn't take part
};

/// One walk over all cell sides that finds where groups of cells end: territories, logic regions, blocked ground.
class FrontierPass
{
public:
    /// `groupOf(cell)` gives 0 to below `groupCount`, or anything else for no group. Cells of a territory past
    /// `territoryCount` don't take part.
    template <class F>
    void Run(const CellMesh& mesh, int territoryCount, int groupCount, F groupOf)
    {
        m_members.resize(mesh.Cells().size());
        for (const Cell& cell : mesh.Cells()) {
            const bool takesPart = !cell.removed && cell.territoryIndex < territoryCount;
            const int group = takesPart ? groupOf(cell) : -1;
            m_members[cell.index] = {static_cast<std::int16_t>(group >= 0 && group < groupCount ? group : -1),
                                     takesPart, cell.visible() && cell.territoryIndex >= 0};
        }
        Walk(mesh, groupCount);
    }

    /// In the order of their later cells.
    const std::vector<Frontier>& Frontiers() const { return m_frontiers; }
    int GroupCount() const { return static_cast<int>(m_connectors.size()); }
    /// As the last run found it; -1 for none, and for an index that names no cell.
    int GroupOf(int cell) const { return cell >= 0 && cell < std::ssize(m_members) ? m_members[cell].group : -1; }
    /// Holds the group's outline, in unit space.
    Connector& ConnectorOf(int group) { return m_connectors[group]; }

private:
    struct Member
    {
        std::int16_t group;
        bool takesPart;
        bool isCounted;   // visible, and in a territory
    };

    void Walk(const CellMesh& mesh, int groupCount);
    void Connect(const Frontier& frontier, const Segment& segment);

    std::vector<Member> m_members;   // by cell
    std::vector<Frontier> m_frontiers;
    std::vector<Segment> m_segments;   // by frontier
    std::vector<Connector> m_connectors;
};

}   // namespace grid
