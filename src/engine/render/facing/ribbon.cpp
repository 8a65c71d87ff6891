/*
 * Walks along the points, finds at each one the direction across both the ribbon and the line of
 * sight, and joins neighbouring pairs of edge corners into quads.
 */
#include "engine/render/facing/ribbon.h"

#include <algorithm>

namespace engine {

void AddRibbon(std::span<const Vector3> points, const RibbonLook& look, const Viewer& viewer,
               std::vector<QuadCorner>& corners)
{
    float length = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        length += Distance(points[i - 1], points[i]);
    // Guards the division by length below, and is written so that NaN ends here too.
    if (!(length > 0))
        return;

    float passed = 0;
    Vector3 side = viewer.up;   // stays as it was where the ribbon runs along the line of sight
    QuadCorner lastLow, lastHigh;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vector3& point = points[i];
        // Zero at the first point, as `leaving` is at the last, so the ends follow their only
        // segment. Elsewhere the two unit directions are added, which halves the corner's angle
        // whatever the segments' lengths.
        const Vector3 arriving = point - points[i > 0 ? i - 1 : 0];
        const Vector3 leaving = points[std::min(i + 1, points.size() - 1)] - point;
        const Vector3 sight = viewer.orthographic ? viewer.forward : point - viewer.position;
        const Vector3 across = Cross(sight, arriving.Normalized() + leaving.Normalized()).Normalized();
        if (across != Vector3::Zero())
            side = across;

        passed += arriving.Length();
        // With segments of 1 and 3 units, u is 0, 0.25 and 1; widths from 1 to 3 then give 1.5 at
        // the middle point.
        const float u = passed / length;
        const Vector3 half = side * (std::max(0.0f, Lerp(look.startWidth, look.endWidth, u)) / 2);
        const Color32 color = ToColor32(Lerp(look.startColor, look.endColor, u));
        const QuadCorner low{point - half, color, {u, 0}}, high{point + half, color, {u, 1}};
        if (i > 0)
            corners.insert(corners.end(), {lastLow, lastHigh, high, low});
        lastLow = low;
        lastHigh = high;
    }
}

}   // namespace engine
