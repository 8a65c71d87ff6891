#include "grid/model/frontier_pass.h"

#include <bit>

namespace grid {

void FrontierPass::Walk(const CellMesh& mesh, int groupCount)
{
    m_frontiers.clear();
    m_connectors.resize(groupCount);
    for (Connector& connector : m_connectors)
        connector.Clear();

    const Member* members = m_members.data();
    for (int cell = 0; cell < std::ssize(m_members); ++cell) {
        const Member own = members[cell];
        if (!own.takesPart)
            continue;
        const std::span<const int> across = mesh.Across(cell);
        for (const int& other : across) {
            if (other >= 0 && std::bit_cast<std::uint32_t>(members[other]) == std::bit_cast<std::uint32_t>(own))
                continue;   // as most sides do, it lies inside a group
            const bool hasOther = other >= 0 && members[other].takesPart;
            if (hasOther ? other < cell && members[other].group != own.group : own.isCounted)
                m_frontiers.push_back(
                    {mesh.Layout().SidesOf(cell)[&other - across.data()], cell, hasOther ? other : -1});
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
    if (const Member own = m_members[frontier.cell]; own.isCounted && own.group >= 0)
        m_connectors[own.group].Add(segment);
    // The earlier cell's group gets the side whether that cell is visible or not.
    if (frontier.other >= 0 && m_members[frontier.other].group >= 0)
        m_connectors[m_members[frontier.other].group].Add(segment);
}

}   // namespace grid
