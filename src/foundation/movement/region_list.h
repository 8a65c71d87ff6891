#pragma once

#include "engine/maths/geometry.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace foundation {

using namespace engine;

/// Rectangles on the ground, and the one that somebody stands in.
class RegionList
{
public:
    /// From the corner (l, t) to the corner (r, b); both coordinates must grow.
    void AddRegion(int id, float l, float t, float r, float b) { m_RegionList.push_back({id, {l, t, r - l, b - t}}); }

    /// Tells whether `CurRegion` changed. Where regions overlap, the one that was added first counts.
    bool Tick(Vector2 pos)
    {
        const auto found = std::find_if(m_RegionList.begin(), m_RegionList.end(),
                                        [pos](const Region& region) { return region.rc.Contains(pos); });
        const int region = found == m_RegionList.end() ? -1 : static_cast<int>(found - m_RegionList.begin());
        return std::exchange(m_nCurRegion, region) != region;
    }
    /// Its id; -1 for none.
    int CurRegion() const { return m_nCurRegion < 0 ? -1 : m_RegionList[m_nCurRegion].id; }

private:
    struct Region
    {
        int id;
        Rect rc;
    };
    std::vector<Region> m_RegionList;
    int m_nCurRegion = -1;   // index in the list
};

}   // namespace foundation
