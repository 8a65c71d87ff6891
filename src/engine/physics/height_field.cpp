/*
 * Keeps a grid of height fractions and answers sweeps against its surface. Sweep clips the ray to
 * the grown bounds, walks the rest in steps and hands the cells near each step to SweepCell, which
 * tries two triangles and keeps the nearest hit. The bounds are computed on demand, so whatever
 * changes heights or size must reset them. MakeShape gives the simulation a copy of its own.
 */
#include "engine/physics/height_field.h"

#include "engine/physics/world/bullet.h"
#include "engine/physics/world/sweeps.h"

#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>

namespace engine {

namespace {

/// Against the side from which the corners go round clockwise.
std::optional<RaycastHit> SweepTriangle(const Vector3& a, const Vector3& b, const Vector3& c, const Ray& ray,
                                        float radius, float reach)
{
    constexpr float seam = 1e-4f;   // triangles overlap by this share, so that no ray slips between two

    const Vector3 ab = b - a, ac = c - a, normal = Cross(ab, ac);
    // Above 0 when the ray runs against the normal. A ball may also move edge-on, at exactly 0;
    // from behind, both ball and ray miss.
    const float approach = -Dot(normal, ray.direction);
    if (radius > 0 && approach >= 0)
        return SweepConvex(ray, radius, reach, 0, [&](const Vector3& p) { return NearestOnTriangle(p, a, b, c); });
    if (!(approach > 0))
        return {};
    const Vector3 from = ray.origin - a, across = Cross(from, ray.direction);
    const float distance = Dot(from, normal) / approach;
    // Shares along ab and ac. For a at the origin, ab (0, 0, 1), ac (1, 0, 0) and a ray down from
    // (0.25, 2, 0.5), approach is 1, distance 2, u 0.5 and v 0.25. The normal's length cancels
    // out.
    const float u = Dot(ac, across) / approach, v = -Dot(ab, across) / approach;
    if (!(distance >= 0 && distance <= reach && u >= -seam && v >= -seam && u + v <= 1 + seam))
        return {};
    RaycastHit hit;
    hit.point = a + ab * u + ac * v;
    hit.normal = normal / normal.Length();
    hit.distance = distance;
    return hit;
}

}   // namespace

// m_end is computed from m_cells, so m_cells must stay declared before it. The heights start at 0.
HeightField::HeightField(int resolution, const Vector3& size)
    : m_heights(static_cast<std::size_t>(resolution * resolution)), m_cells(resolution - 1),
      m_end(static_cast<float>(m_cells))
{
    SetSize(size);
}

void HeightField::SetSize(const Vector3& size)
{
    m_size = size;
    // The y of these Vector2 values belongs to z. Size (100, 30, 50) at resolution 101 gives cells
    // of 1 by 0.5, and 1 and 2 cells per unit.
    m_cell = {size.x / m_end, size.z / m_end};
    m_perUnit = {m_end / size.x, m_end / size.z};
    m_bounds.reset();
}

void HeightField::Write(int x, int z, std::span<const float> fractions)
{
    // A span longer than the rest of the row runs on at the start of the next one; it must end
    // within the grid. Not-a-number becomes 0 through the order of arguments to max.
    std::ranges::transform(fractions, m_heights.begin() + z * Resolution() + x,
                           [](float fraction) { return std::min(std::max(0.f, fraction), 1.f); });
    m_bounds.reset();
}

Vector3 HeightField::Normal(int x, int z) const
{
    // At a border the missing neighbour is replaced by the point itself. The slope stays right,
    // since it is divided by the actual run of one cell instead of two.
    const Vector3 alongX = Point(std::min(x + 1, m_cells), z) - Point(std::max(x - 1, 0), z);
    const Vector3 alongZ = Point(x, std::min(z + 1, m_cells)) - Point(x, std::max(z - 1, 0));
    return Vector3{-alongX.y / alongX.x, 1, -alongZ.y / alongZ.z}.Normalized();
}

const Bounds& HeightField::Bounds() const
{
    if (!m_bounds) {
        const auto [lowest, highest] = std::ranges::minmax(m_heights);
        m_bounds = engine::Bounds::FromMinMax({0, lowest * m_size.y, 0}, {m_size.x, highest * m_size.y, m_size.z});
    }
    return *m_bounds;
}

std::optional<RaycastHit> HeightField::Sweep(const Ray& ray, float radius, float reach) const
{
    const float margin = radius + 1e-3f + 1e-6f * ray.origin.Length();   // the rest covers rounding
    const Vector3 grown = Vector3::One() * margin;
    const auto span = ClipRay(ray.origin, ray.direction, reach, Bounds().Min() - grown, Bounds().Max() + grown);
    if (!span || !IsSane(margin) || !IsSane(ray.PointAt(span->leave)))
        return {};

    // In steps of about a cell; each looks at the cells that it passes over, as far as they reach up to it.
    const Vector3 way = AbsOf(ray.direction) * (span->leave - span->enter);
    // Steps are no shorter than the margin, so a ball wider than a cell doesn't visit the same
    // cells in many tiny steps. The cap comes before the conversion to int, and the added 1 gives
    // a vertical ray its one step.
    const float length = std::max(way.x / std::max(m_cell.x, margin), way.z / std::max(m_cell.y, margin));
    const int steps = static_cast<int>(std::min(length, 2 * m_end)) + 1;
    const float step = (span->leave - span->enter) / static_cast<float>(steps);
    const auto cellAt = [&](float cells) { return static_cast<int>(std::clamp(cells, 0.f, m_end - 1)); };
    std::optional<RaycastHit> nearest;
    for (int i = 0; i < steps; ++i) {
        const float begin = span->enter + step * static_cast<float>(i);
        // A cell is swept with the whole ray, so its hit may lie beyond the current step. Only
        // when a step begins past that hit can nothing nearer follow.
        if (nearest && nearest->distance < begin)
            break;
        const Vector3 middle = ray.PointAt(begin + step / 2), half = AbsOf(ray.direction) * (step / 2) + grown;
        const Vector3 low = middle - half, high = middle + half;
        for (int z = cellAt(low.z * m_perUnit.y), lastZ = cellAt(high.z * m_perUnit.y); z <= lastZ; ++z) {
            for (int x = cellAt(low.x * m_perUnit.x), lastX = cellAt(high.x * m_perUnit.x); x <= lastX; ++x) {
                const float top = std::max(std::max(Fraction(x, z), Fraction(x + 1, z)),
                                           std::max(Fraction(x, z + 1), Fraction(x + 1, z + 1)));
                if (top * m_size.y >= low.y)
                    SweepCell(x, z, ray, radius, reach, nearest);
            }
        }
    }
    if (nearest)
        nearest->textureCoordinate = {nearest->point.x / m_size.x, nearest->point.z / m_size.z};
    return nearest;
}

void HeightField::SweepCell(int x, int z, const Ray& ray, float radius, float reach,
                            std::optional<RaycastHit>& nearest) const
{
    const Vector3 right = Point(x + 1, z), ahead = Point(x, z + 1);
    // Both triangles list their corners so that the normal points up. Passing the best distance as
    // reach means that a hit returned here is never farther than the one it replaces.
    if (auto hit = SweepTriangle(Point(x, z), ahead, right, ray, radius, nearest ? nearest->distance : reach))
        nearest = hit;
    if (auto hit = SweepTriangle(Point(x + 1, z + 1), right, ahead, ray, radius, nearest ? nearest->distance : reach))
        nearest = hit;
}

std::shared_ptr<btCollisionShape> HeightField::MakeShape() const
{
    // The simulation may keep a shape beyond the next change of the heights.
    struct Holder
    {
        Holder(std::vector<float> copy, int resolution)
            : heights(std::move(copy)), shape(resolution, resolution, heights.data(), 0.f, 1.f, 1, false)
        {}
        // Must stay before the shape, which is built on a pointer to this data and doesn't copy
        // it.
        std::vector<float> heights;
        btHeightfieldTerrainShape shape;
    };
    auto holder = std::make_shared<Holder>(m_heights, Resolution());
    // The shape has grid spacing 1 and heights 0 to 1; scaling gives it real size. The minimum
    // keeps a field without height from a scale of 0.
    holder->shape.setLocalScaling({m_cell.x, std::max(m_size.y, 1e-4f), m_cell.y});
    // Points to the shape but owns the whole holder, so the heights live as long as the shape is
    // used.
    return {holder, &holder->shape};
}

}   // namespace engine
