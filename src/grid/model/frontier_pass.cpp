/*
 * Finds the sides where groups of cells end and gathers them into one outline per group. Run calls
 * FindShownTerritories, fills m_groups from its result and then calls Walk. Walk lists the
 * frontiers, looks up their segments and passes each to Connect, which adds it to the groups on
 * both sides.
 */
#include "grid/model/frontier_pass.h"

namespace grid {

void FrontierPass::FindShownTerritories(const CellMesh& mesh, int territoryCount)
{
    // One visible cell is enough to show its territory.
    m_isShown.assign(territoryCount, false);
    for (const Cell& cell : mesh.Cells()) {
        if (!cell.removed && cell.visible() && cell.territoryIndex >= 0 && cell.territoryIndex < territoryCount)
            m_isShown[cell.territoryIndex] = true;
    }
}

void FrontierPass::Walk(const CellMesh& mesh, int groupCount)
{
    m_frontiers.clear();
    m_connectors.resize(groupCount);
    // Resizing keeps the connectors of the last run, whose outlines must go.
    for (Connector& connector : m_connectors)
        connector.Clear();

    const std::int16_t* groups = m_groups.data();
    for (int cell = 0; cell < std::ssize(m_groups); ++cell) {
        const int own = groups[cell];
        if (own == Outside)
            continue;
        const std::span<const int> across = mesh.Across(cell);
        for (const int& other : across) {
            const int beyond = other >= 0 ? groups[other] : Outside;
            if (beyond == own)
                continue;   // as most sides do, it lies inside a group
            // Cells 4 and 7 both meet their shared side, but only 7 records it, as {side, 7, 4}.
            // Beside nothing, a cell records it only if it is in a group.
            if (beyond != Outside ? other < cell : own >= 0)
                m_frontiers.push_back(
                    {mesh.Layout().SidesOf(cell)[&other - across.data()], cell, beyond != Outside ? other : -1});
        }
    }
    // Loops of their own, without hard branches: the processor then fetches many of the scattered corners at once.
    m_segments.resize(m_frontiers.size());
    for (std::size_t i = 0; i < m_frontiers.size(); ++i)
        m_segments[i] = mesh.Layout().SegmentOf(m_frontiers[i].side);
    for (std::size_t i = 0; i < m_frontiers.size(); ++i)
        Connect(m_frontiers[i], m_segments[i]);
}

void FrontierPass::Connect(const Frontier& frontier, const Segment& segment)
{
    for (const int cell : {frontier.cell, frontier.other}) {
        if (const int group = GroupOf(cell); group >= 0)
            m_connectors[group].Add(segment);
    }
}

}   // namespace grid
