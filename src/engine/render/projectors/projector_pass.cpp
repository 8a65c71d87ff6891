/*
 * Draws opaque items again with the projectors' materials. DrawProjectors picks and sorts the
 * projectors that the camera shows; DrawProjector finds the items that reach into each box,
 * gathers neighbours into runs and limits each run to the pixels that it may cover. The opaque
 * items must be the first `opaqueCount` of the camera's list. The scissor is narrowed on the way
 * and set back at the end.
 */
#include "engine/core/scene/game_object.h"
#include "engine/maths/limits.h"
#include "engine/render/cameras/camera_pass.h"
#include "engine/render/projectors/projector.h"

#include <cmath>

// The projectors' part of a camera's drawing.
namespace engine {

namespace {

// Middle and half size, so it spans 0 to 1 on each axis, like the space of WorldToBox.
constexpr Bounds projectorBox{{0.5f, 0.5f, 0.5f}, {0.5f, 0.5f, 0.5f}};

std::optional<Bounds> Overlap(const Bounds& a, const Bounds& b)
{
    const Vector3 low = Highest(a.Min(), b.Min()), high = Lowest(a.Max(), b.Max());
    // Boxes that merely touch count as overlapping, so flat ones aren't lost.
    if (low.x <= high.x && low.y <= high.y && low.z <= high.z)
        return Bounds::FromMinMax(low, high);
    return {};
}

/// The pixels of `area` that a box covers at most. All of them when it reaches behind the camera.
Rect CoveredPixels(const Bounds& box, const Matrix& toClip, const Rect& area)
{
    Vector3 low = Vector3::One(), high = -Vector3::One();
    for (int i = 0; i < 8; ++i) {
        // The three bits of `i` choose the sides: 5 takes the greatest x, the least y and the
        // greatest z.
        const Vector3 corner{i & 1 ? box.Max().x : box.Min().x, i & 2 ? box.Max().y : box.Min().y,
                             i & 4 ? box.Max().z : box.Min().z};
        const float w = Dot({toClip(3, 0), toClip(3, 1), toClip(3, 2)}, corner) + toClip(3, 3);
        const Vector3 point = toClip.TransformPoint(corner) / w;
        // Behind the camera the division by w would mirror the point and give a wrong rectangle.
        // Written as a negation, the test also catches NaN.
        if (!(w > 0) || !IsFinite(point))
            return area;
        low = Lowest(low, point);
        high = Highest(high, point);
    }
    auto pixel = [](float clip, float size) { return (std::clamp(clip, -1.0f, 1.0f) + 1) / 2 * size; };
    // Rounds outwards, so no pixel is lost: 10.2 to 20.1 becomes 10 to 21, a width of 11.
    const float left = std::floor(pixel(low.x, area.width)), bottom = std::floor(pixel(low.y, area.height));
    return {area.x + left, area.y + bottom, std::ceil(pixel(high.x, area.width)) - left,
            std::ceil(pixel(high.y, area.height)) - bottom};
}

}   // namespace

void CameraPass::DrawProjectors(std::size_t opaqueCount, const Rect& area)
{
    if (m_replacement)
        return;
    static std::vector<const Projector*> shown;   // kept for its memory
    shown.clear();
    for (const Projector* projector : Projector::All()) {
        if (m_view.m_layerMask >> projector->Object().Layer() & 1 && projector->material &&
            projector->material->GetShader())
            shown.push_back(projector);
    }
    if (shown.empty())
        return;
    std::ranges::sort(shown, {},
                      [](const Projector* p) { return std::pair(p->material->RenderQueue(), p->InstanceId()); });

    // Two programs may round the same vertex differently.
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Negative values pull the repeated surfaces slightly nearer, so they don't lose against their
    // own depth.
    glPolygonOffset(-1, -1);
    for (const Projector* projector : shown)
        DrawProjector(*projector, opaqueCount, area);
    glDisable(GL_POLYGON_OFFSET_FILL);
    Graphics::SetScissor(area);
}

void CameraPass::DrawProjector(const Projector& projector, std::size_t opaqueCount, const Rect& area)
{
    const std::optional<Matrix> toBox = projector.WorldToBox();
    if (!toBox)
        return;
    const Matrix toWorld = toBox->AffineInverse();
    // An upright box around the projector's, which may be turned, so it can be larger. It serves
    // as a cheap first test against the frustum and the items.
    const Bounds around = projectorBox.Transformed(toWorld);
    if (!m_view.m_frustum.Touches(around))
        return;

    // In the box's space.
    auto touchedPart = [&](const Item& item) -> std::optional<Bounds> {
        if (!item.bounds || projector.ignoreLayers >> item.layer & 1)
            return {};
        const std::optional<Bounds> part = Overlap(*item.bounds, around);
        // The second overlap, in the box's own space, drops items that reach only the corners of
        // the upright box around a turned one.
        return part ? Overlap(part->Transformed(*toBox), projectorBox) : part;
    };
    const Projection projection{*projector.material, *toBox};
    for (std::size_t from = 0; from < opaqueCount; ++from) {
        std::optional<Bounds> touched = touchedPart(m_lists.items[from]);
        if (!touched)
            continue;
        // Neighbours stay together: they may fit into one call.
        std::size_t end = from + 1;
        for (; end < opaqueCount; ++end) {
            const std::optional<Bounds> next = touchedPart(m_lists.items[end]);
            if (!next)
                break;
            // One scissor serves the whole run, so it has to hold the touched parts of all its
            // items.
            touched->Grow(*next);
        }
        const Rect pixels = CoveredPixels(*touched, m_view.m_viewProjection * toWorld, area);
        if (pixels.width > 0 && pixels.height > 0) {
            Graphics::SetScissor(pixels);
            DrawItems(from, end, &projection);
        }
        // The item at `end` is already known to be untouched, so the loop's own step may pass it.
        // If items 1, 2 and 4 are touched, the first run is 1 to before 3, and the search goes on
        // at 4.
        from = end;
    }
}

}   // namespace engine
