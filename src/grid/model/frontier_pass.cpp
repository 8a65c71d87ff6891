#include "grid/model/frontier_pass.h"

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
            const bool hasOther = other >= 0 && members[other].takesPart;
            if (hasOther ? other < cell && members[other].group != own.group : own.isCounted)
                Add(mesh, {mesh.Layout().SidesOf(cell)[&other - across.data()], cell, hasOther ? other : -1});
        }
    }
}

void FrontierPass::Add(const CellMesh& mesh, const Frontier& frontier)
{
    m_frontiers.push_back(frontier);
    const Segment segment = mesh.Layout().SegmentOf(frontier.side);
    if (const Member own = m_members[frontier.cell]; own.isCounted && own.group >= 0)
        m_connectors[own.group].Add(segment);
    // The earlier cell's group gets the side whether that cell is visible or not.
    if (frontier.other >= 0 && m_members[frontier.other].group >= 0)
        m_connectors[m_members[frontier.other].group].Add(segment);
}

}   // namespace grid
