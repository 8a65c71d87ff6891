/*
 * Turns a described island into a square grid of heights and answers questions about it. The
 * constructor samples the distance from the coast and the height once; Height, Normal, Sand and
 * Shades then interpolate between these samples, while roads, pond and cave are measured from the
 * description at each call. ColorAt brings all of this together for the ground's colour, and
 * MakeWalkable turns the dry part of the grid into triangles.
 */
#include "land.h"

#include "engine/maths/random.h"

#include <algorithm>
#include <cfloat>
#include <stdexcept>

namespace mapmaker {

namespace {

constexpr float beachSlope = 0.13f;
constexpr float shoreWidth = 5;   // from the coast to where the beach is level

/// Negative outside the closed line.
float DistanceInside(Vector2 at, std::span<const Vector2> outline)
{
    bool isInside = false;
    Vector2 a = outline.back();
    for (const Vector2& b : outline) {
        // Counts the edges to the right of the point; an odd number means inside. The first test
        // also rules out level edges, which would divide by 0.
        if ((a.y > at.y) != (b.y > at.y) && at.x < Lerp(a.x, b.x, (at.y - a.y) / (b.y - a.y)))
            isInside = !isInside;
        a = b;
    }
    // The outline doesn't repeat its first point, so the last edge is measured separately.
    const Vector2 closing[] = {outline.back(), outline.front()};
    return std::min(DistanceToLine(at, outline), DistanceToLine(at, closing)) * (isInside ? 1 : -1);
}

/// 0 in its middle, about 1 on its bank.
float FromPond(Vector2 at, const Description::Pond& pond)
{
    const Vector2 way = at - pond.at;
    return Vector2{way.x / pond.radii.x, way.y / pond.radii.y}.Length() + 0.07f * Bumps(at, 4);
}

float CragHeight(Vector2 at, const Description::Crag& crag)
{
    const float rise = 1 - Distance(at, crag.at) / crag.radius;
    // The lowest height never wins against the land in DescribedHeight's max.
    if (rise <= 0)
        return Land::Lowest;
    // The absolute value folds the noise where it crosses 0, which gives sharp ridges there. The
    // factor is at most 1, so no crag exceeds its height.
    const float ridges = 1 - 0.3f * std::abs(Bumps(at, crag.radius / 2)) - 0.1f * std::abs(Bumps(at, 4.3f));
    return Lerp(Land::Lowest, crag.height, Lerp(rise, SmoothStep(0, 0.8f, rise), 0.6f) * ridges);
}

}   // namespace

float Bumps(Vector2 at, float size)
{
    return 3 * (Noise(at.x / size + 100.3f, at.y / size + 100.7f) - 0.5f);
}

float DistanceToLine(Vector2 at, std::span<const Vector2> points)
{
    float least = FLT_MAX;
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vector2 a = points[i - 1], way = points[i] - a;
        // The nearest point of a piece is the projection, kept between its ends: from (0, 0) to
        // (10, 0), a place at (12, 0) projects to 1.2, is held at 1 and lies 2 away. Neighbouring
        // points have to differ, as the squared length divides.
        least = std::min(least, Distance(at, a + way * Clamp01(Dot(at - a, way) / way.SquaredLength())));
    }
    return least;
}

Land::Land(const Description& map) : m_map(map)
{
    if (map.coast.size() < 3)
        throw std::invalid_argument("coast: three points at least expected");
    for (int i = 0; i < Resolution * Resolution; ++i) {
        const Vector2 at = PlaceOfSample(i);
        // The bumps roughen the coastline. This sample has to be stored first, since the height
        // below reads it.
        m_inland.push_back(DistanceInside(at, map.coast) + 1.6f * Bumps(at, 11));
        m_heights.push_back(std::clamp(DescribedHeight(at, m_inland.back()), Lowest, Lowest + Span));
    }
}

Vector2 Land::PlaceOfSample(int index) const
{
    return PlaceOf(Vector2{float(index % Resolution), float(index / Resolution)} / (Resolution - 1));
}

float Land::DescribedHeight(Vector2 at, float inland) const
{
    // Level land is 0. Hills and crags combine by the greater height, so overlapping ones don't
    // pile up. The beach falls from 0 at 5 inland to -0.65 at the coast and goes on down under the
    // sea. Crags come last, so neither coast nor pond wears them down.
    float height = 0;
    for (const Description::Hill& hill : m_map.hills)
        height = std::max(height, hill.height * SmoothStep(hill.radius, hill.top, Distance(at, hill.at)));
    // Where a hill meets the sea it breaks off as a cliff.
    height = height * SmoothStep(0, 6, inland) + std::min(inland - shoreWidth, 0.0f) * beachSlope;
    height -= 0.7f * SmoothStep(1.1f, 0.7f, FromPond(at, m_map.pond));
    for (const Description::Crag& crag : m_map.crags)
        height = std::max(height, CragHeight(at, crag));
    return height;
}

float Land::Interpolate(const std::vector<float>& samples, Vector2 at) const
{
    // Places beyond the edges take the value at the edge. The 1.001 keeps the cell below the last
    // sample, because its right and lower neighbours are read too: with a Resolution of 101 the
    // edge gives 99.999, hence cell 99.
    auto cell = [&](float place) { return Clamp01((place / Reach() + 1) / 2) * (Resolution - 1.001f); };
    const float x = cell(at.x), z = cell(at.y), right = x - int(x);
    const float* first = &samples[int(z) * Resolution + int(x)];
    return Lerp(Lerp(first[0], first[1], right), Lerp(first[Resolution], first[Resolution + 1], right), z - int(z));
}

float Land::Height(Vector2 at) const
{
    return Interpolate(m_heights, at);
}

Vector3 Land::Normal(Vector2 at) const
{
    const Vector2 x{0.5f, 0}, z{0, 0.5f};
    // The samples are 1 apart, so their differences are the slope itself and need no division.
    return Vector3{Height(at - x) - Height(at + x), 1, Height(at - z) - Height(at + z)}.Normalized();
}

float Land::DistanceToRoad(Vector2 at) const
{
    // Negative on a road, as half its width is taken off; without roads it stays huge.
    float least = FLT_MAX;
    for (const Description::Road& road : m_map.roads)
        least = std::min(least, DistanceToLine(at, road.points) - road.width / 2);
    return least;
}

float Land::Sand(Vector2 at) const
{
    const float edge = Interpolate(m_inland, at) + 0.5f * Bumps(at, 1.7f);
    // Sand needs both: full up to 8 inland and gone at 9.5, full up to a height of 0.3 and gone at
    // 0.9.
    return SmoothStep(shoreWidth + 4.5f, shoreWidth + 3, edge) * SmoothStep(0.9f, 0.3f, Height(at));
}

Color Land::ColorAt(Vector2 at) const
{
    constexpr Color road{0.7f, 0.59f, 0.42f}, mud{0.45f, 0.4f, 0.27f}, sand{0.78f, 0.71f, 0.54f};
    constexpr Color wetSand{0.56f, 0.55f, 0.43f}, surf{0.8f, 0.88f, 0.95f};
    const float height = Height(at);
    if (height < m_map.sea.level - 0.5f)
        return m_map.sea.color;

    const float grain = Bumps(at, 0.23f), tufts = Bumps(at, 0.9f);
    const float dryness = 0.5f + 0.4f * Bumps(at, 9) + 0.2f * Bumps(at, 2.7f);
    // From here on each layer covers those before it, so the order decides: grass, road, mud,
    // beach and last rock.
    Color color = Lerp(Color{0.3f, 0.48f, 0.22f}, Color{0.52f, 0.61f, 0.27f}, dryness);
    color = Lerp(color, road, SmoothStep(0.15f, -0.15f, DistanceToRoad(at) + 0.2f * tufts + 0.1f * grain));
    color = Lerp(color, mud, SmoothStep(1.1f, 1, FromPond(at, m_map.pond) + 0.03f * tufts));

    // The waves cover and bare a band of surf.
    const float overSea = (height - m_map.sea.level) / m_map.sea.waves + 0.06f * tufts;
    // overSea is 0 at the troughs and 1 at the highest crests. With a level of -1 and waves of
    // 0.5, a height of -0.6 gives 0.8, which is wet sand.
    const Color beach =
        Lerp(Lerp(surf, wetSand, SmoothStep(0.55f, 0.75f, overSea)), sand, SmoothStep(0.9f, 1.3f, overSea));
    color = Lerp(color, beach, Sand(at));

    // The noise runs six times slower along the ground than up the slope, so the rock looks
    // layered.
    const Color rock = Dimmed({0.53f, 0.5f, 0.47f}, 1 + 0.12f * Bumps({at.x / 6 + at.y / 6, height}, 0.9f));
    color = Lerp(color, rock,
                 SmoothStep(0.8f, 0.6f, DistanceToLine(at, m_map.cave.points) / m_map.cave.width + 0.05f * tufts));
    // Rock shows where the ground is steeper than about 45 degrees. The height's share grows from
    // 0 at 8 to 1 at 30, where even level ground is bare.
    color = Lerp(color, rock, SmoothStep(0.74f, 0.66f, Normal(at).y + 0.04f * tufts - SmoothStep(8, 30, height)));
    return Dimmed(color, 1 + 0.035f * grain + 0.03f * tufts);
}

bool Land::Shades(const Vector3& point, const Vector3& direction) const
{
    // The steps grow by 15 percent, fine nearby and coarse far off. The first is 1 away, so the
    // ground right at the point doesn't count.
    for (float way = 1; way < Reach(); way *= 1.15f) {
        const Vector3 p = point + direction * way;
        // No sample is higher than this, so a ray that rises can't meet the land again.
        if (p.y > Lowest + Span)
            break;
        if (p.y < Height({p.x, p.z}))
            return true;
    }
    return false;
}

Shape Land::MakeWalkable() const
{
    Shape shape;
    // The vertex made for each sample, or -1. Triangles share vertices through it, and samples
    // that none of them uses make no vertex.
    std::vector<int> vertexOf(m_heights.size(), -1);
    auto addTriangle = [&](std::initializer_list<int> samples) {
        // One sample below 0 drops the whole triangle, which leaves out the sea and the lower
        // beach.
        if (std::ranges::any_of(samples, [&](int i) { return m_heights[i] < 0; }))
            return;
        for (int i : samples) {
            if (vertexOf[i] < 0) {
                vertexOf[i] = static_cast<int>(shape.vertices.size());
                shape.vertices.push_back({{PlaceOfSample(i).x, m_heights[i], PlaceOfSample(i).y}});
            }
            shape.indices.push_back(vertexOf[i]);
        }
    };
    for (int z = 0; z + 1 < Resolution; ++z) {
        for (int x = 0; x + 1 < Resolution; ++x) {
            const int i = z * Resolution + x;
            // Both triangles go round the same way, so they face the same side.
            addTriangle({i, i + Resolution, i + 1});
            addTriangle({i + 1, i + Resolution, i + Resolution + 1});
        }
    }
    return shape;
}

}   // namespace mapmaker
