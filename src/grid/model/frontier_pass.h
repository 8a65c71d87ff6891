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
    /// `territoryCount` don't take part. Those without a territory are in no group, and those of one that is wholly
    /// hidden. Other hidden cells count as if they were shown: an outline with gaps would lose part of its land.
    template <class F>
    void Run(const CellMesh& mesh, int territoryCount, int groupCount, F groupOf)
    {
        FindShownTerritories(mesh, territoryCount);
        m_groups.resize(mesh.Cells().size());
        for (const Cell& cell : mesh.Cells()) {
            int group = Outside;
            if (!cell.removed && cell.territoryIndex < territoryCount) {
                group = cell.territoryIndex >= 0 && m_isShown[cell.territoryIndex] ? groupOf(cell) : NoGroup;
                group = group >= 0 && group < groupCount ? group : NoGroup;
            }
            m_groups[cell.index] = static_cast<std::int16_t>(group);
        }
        Walk(mesh, groupCount);
    }

    /// In the order of their later cells.
    const std::vector<Frontier>& Frontiers() const { return m_frontiers; }
    int GroupCount() const { return static_cast<int>(m_connectors.size()); }
    /// As the last run found it; below 0 for none, and for an index that names no cell.
    int GroupOf(int cell) const { return cell >= 0 && cell < std::ssize(m_groups) ? m_groups[cell] : NoGroup; }
    /// Holds the group's outline, in unit space.
    Connector& ConnectorOf(int group) { return m_connectors[group]; }

private:
    static constexpr int NoGroup = -1, Outside = -2;   // Outside: takes no part

    void FindShownTerritories(const CellMesh& mesh, int territoryCount);
    void Walk(const CellMesh& mesh, int groupCount);
    void Connect(const Frontier& frontier, const Segment& segment);

    std::vector<std::int16_t> m_groups;   // by cell
    std::vector<char> m_isShown;          // by territory
    std::vector<Frontier> m_frontiers;
    std::vector<Segment> m_segments;   // by frontier
    std::vector<Connector> m_connectors;
};

}   // namespace grid
