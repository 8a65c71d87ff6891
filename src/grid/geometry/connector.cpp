/*
 * Treats loose segments as a graph. Join welds their ends into numbered joints, lists the ends at
 * each joint and lets Walk use up the segments. Walk asks Leave for the next segment and cuts off
 * a ring whenever it comes back to a joint of its current chain. The working arrays are rebuilt by
 * every Join, while the added segments stay until Clear.
 */
#include "grid/geometry/connector.h"

#include <algorithm>
#include <numbers>

namespace grid {

Polygon Connector::ToPolygon()
{
    Polygon all, open;
    Join(all, open);
    std::ranges::move(open.contours, std::back_inserter(all.contours));
    return all;
}

Polygon Connector::ToPolygonFromAllClosedPolygons()
{
    Polygon closed, open;
    Join(closed, open);
    return closed;
}

Polygon Connector::ToPolygonFromLargestLineStrip()
{
    Polygon all = ToPolygon(), result;
    const auto largest = std::ranges::max_element(all.contours, {}, &Contour::Count);
    if (largest != all.contours.end() && largest->Count() >= 3)
        result.contours.emplace_back(std::move(*largest)).SetCounterClockwise();
    return result;
}

void Connector::Join(Polygon& closed, Polygon& open)
{
    m_places.Clear(m_ends.size() / 2);
    m_jointOfEnd.clear();
    for (Point end : m_ends)
        m_jointOfEnd.push_back(m_places.Weld(end));

    m_joints.assign(m_places.Points().size(), {});
    m_used.assign(m_ends.size() / 2, false);
    m_nextEnd.resize(m_ends.size());
    // Each end is put at the front of its joint's list, so counting down leaves the lists in
    // ascending order.
    for (int end = static_cast<int>(m_ends.size()) - 1; end >= 0; --end) {
        // `end ^ 1` is the other end of the same segment: 6 gives 7, and 7 gives 6.
        if (m_jointOfEnd[end] == m_jointOfEnd[end ^ 1])
            continue;   // a segment without length
        Joint& joint = m_joints[m_jointOfEnd[end]];
        m_nextEnd[end] = joint.firstEnd;
        joint.firstEnd = end;
        ++joint.unused;
    }

    // Open chains begin where an odd number of segments meet; what they leave over are rings.
    for (int joint = 0; joint < std::ssize(m_joints); ++joint) {
        // The count is read afresh, because a walk from one odd joint stops at another and uses up
        // its last segment.
        if (m_joints[joint].unused % 2 == 1)
            Walk(joint, closed, open);
    }
    for (int joint = 0; joint < std::ssize(m_joints); ++joint)
        Walk(joint, closed, open);
}

void Connector::Walk(int from, Polygon& closed, Polygon& open)
{
    m_chain.assign(1, from);
    m_joints[from].placeInChain = 0;
    for (int at = from, before = -1; m_joints[at].unused > 0;) {
        const int end = Leave(at, before);
        m_used[end / 2] = true;
        before = at;
        at = m_jointOfEnd[end ^ 1];
        --m_joints[before].unused;
        --m_joints[at].unused;

        // If the chain is 4, 7, 9, 2 and the walk reaches 7 again, place is 1 and the ring is 7,
        // 9, 2. Then 9 and 2 are dropped, and the walk goes on from 7. Two segments between the
        // same joints give only 2 points, which count as open.
        const int place = m_joints[at].placeInChain;
        if (place < 0) {
            m_joints[at].placeInChain = static_cast<int>(m_chain.size());
            m_chain.push_back(at);
            continue;
        }
        (std::ssize(m_chain) - place >= 3 ? closed : open).contours.push_back(ChainFrom(place));
        for (; std::ssize(m_chain) > place + 1; m_chain.pop_back())
            m_joints[m_chain.back()].placeInChain = -1;
    }
    if (m_chain.size() > 1)
        open.contours.push_back(ChainFrom(0));
    // The next walk relies on every joint being marked as outside the chain.
    for (int joint : m_chain)
        m_joints[joint].placeInChain = -1;
}

int Connector::Leave(int joint, int before) const
{
    // With a choice, the neighbour by angle of the way in: going straight across would make rings cross each other.
    const bool hasChoice = before >= 0 && m_joints[joint].unused > 1;
    const Point here = m_places.Points()[joint];
    int best = -1;
    double bestAngle = 0;
    for (int end = m_joints[joint].firstEnd; end >= 0; end = m_nextEnd[end]) {
        if (m_used[end / 2])
            continue;
        if (!hasChoice)
            return end;
        const Point back = m_places.Points()[before] - here, on = m_ends[end ^ 1] - here;
        // The angle runs counter-clockwise from the way back, and the smallest wins. Coming from
        // the west, south is a quarter turn, east a half and north three quarters, so south is
        // taken. An angle of 0, straight back, becomes a full turn and thus the last resort.
        double angle = std::atan2(Turn(back, on), back.x * on.x + back.y * on.y);
        angle += angle > 0 ? 0 : 2 * std::numbers::pi;
        if (best < 0 || angle < bestAngle) {
            best = end;
            bestAngle = angle;
        }
    }
    return best;
}

Contour Connector::ChainFrom(int place) const
{
    Contour contour;
    contour.points.reserve(m_chain.size() - place);
    for (; place < std::ssize(m_chain); ++place)
        contour.points.push_back(m_places.Points()[m_chain[place]]);
    return contour;
}

}   // namespace grid
