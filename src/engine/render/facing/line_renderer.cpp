/*
 * Turns a list of world points into a camera-facing band: QuadBounds gives the box around it, and
 * AddQuads cleans the points and leaves the geometry to AddRibbon.
 */
#include "engine/render/facing/line_renderer.h"

#include "engine/render/facing/ribbon.h"

namespace engine {

void LineRenderer::Describe(ClassRecord<LineRenderer>& c)
{
    c.Parent<Renderer>();
    c.Field("positions", &LineRenderer::positions);
    c.Field("startWidth", &LineRenderer::startWidth);
    c.Field("endWidth", &LineRenderer::endWidth);
    c.Field("color", &LineRenderer::color);
}

std::optional<Bounds> LineRenderer::QuadBounds() const
{
    // One test serves both widths, as a sum with NaN or infinity in it is never finite.
    if (positions.size() < 2 || !std::isfinite(startWidth + endWidth))
        return {};
    std::optional<engine::Bounds> around;
    for (const Vector3& point : positions) {
        if (IsFinite(point))
            around ? around->Grow(point) : void(around = engine::Bounds{point, {}});
    }
    // The band may turn to any side, so half the greater width is added on each axis: widths 1 and
    // 3 add 1.5. Negative widths count as 0.
    if (around)
        around->extents += Vector3::One() * (std::max({0.0f, startWidth, endWidth}) / 2);
    return around;
}

void LineRenderer::AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const
{
    // A repeated point has no direction: the band would be torn there.
    static std::vector<Vector3> points;   // kept for its memory
    points.clear();
    for (const Vector3& point : positions) {
        // Compared with the last point kept, so A, NaN, A leaves a single A.
        if (IsFinite(point) && (points.empty() || point != points.back()))
            points.push_back(point);
    }
    AddRibbon(points, {startWidth, endWidth, color, color}, viewer, corners);
}

Material* LineRenderer::DefaultMaterial() const
{
    static auto& colored = *new AssetRef<Material>(Make<Material>(Shader::Find("Colored")));
    return colored.Get();
}

}   // namespace engine
