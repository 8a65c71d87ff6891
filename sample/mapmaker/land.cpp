#include "land.h"

#include "engine/maths/random.h"

#include <cfloat>

namespace mapmaker {

namespace {

constexpr float groundSpacing = 1.25f;   // between vertices

/// About -1 to 1, with bumps of this size.
float Bumps(Vector2 at, float size)
{
    return 3 * (Noise(at.x / size + 100.3f, at.y / size + 100.7f) - 0.5f);
}

}   // namespace

float DistanceToLine(Vector2 at, std::span<const Vector2> points)
{
    float least = FLT_MAX;
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vector2 a = points[i - 1], way = points[i] - a;
        least = std::min(least, Distance(at, a + way * Clamp01(Dot(at - a, way) / way.SquaredLength())));
    }
    return least;
}

float Land::Height(Vector2 at) const
{
    float height = 0;
    if (float outside = at.Length() - m_map.valley; outside > -3) {
        outside += 2 * Bumps(at, 9);
        height = SmoothStep(0, 4, outside) * (5.5f + Bumps(at, 6)) + SmoothStep(4, 18, outside) * 3;
    }
    for (const Description::Hill& hill : m_map.hills)
        height = std::max(height, hill.height * SmoothStep(hill.radius, hill.top, Distance(at, hill.at)));
    return height;
}

Vector3 Land::Normal(Vector2 at) const
{
    const Vector2 x{0.5f, 0}, z{0, 0.5f};
    return Vector3{Height(at - x) - Height(at + x), 1, Height(at - z) - Height(at + z)}.Normalized();
}

float Land::DistanceToRoad(Vector2 at) const
{
    float least = FLT_MAX;
    for (const Description::Road& road : m_map.roads)
        least = std::min(least, DistanceToLine(at, road.points) - road.width / 2);
    return least;
}

Color Land::ColorAt(Vector2 at) const
{
    const float grain = Bumps(at, 0.23f), tufts = Bumps(at, 0.9f);
    const Color grass = Lerp(Color{0.33f, 0.5f, 0.22f}, Color{0.5f, 0.6f, 0.27f}, 0.5f + 0.5f * Bumps(at, 7));
    const Color road{0.68f, 0.58f, 0.41f}, rock{0.5f, 0.48f, 0.45f};
    Color color = Lerp(grass, road, SmoothStep(0.15f, -0.15f, DistanceToRoad(at) + 0.2f * tufts + 0.1f * grain));
    color = Lerp(color, rock,
                 SmoothStep(0.8f, 0.6f, DistanceToLine(at, m_map.cave.points) / m_map.cave.width + 0.05f * tufts));
    color = Lerp(color, rock, SmoothStep(0.72f, 0.62f, Normal(at).y + 0.04f * tufts));
    return Dimmed(color, 1 + 0.035f * grain + 0.03f * tufts);
}

Shape Land::MakeTile(int tile) const
{
    const int cells = static_cast<int>(2 * Reach() / TilesOfSide / groundSpacing);
    const Vector2 corner{float(tile % TilesOfSide), float(tile / TilesOfSide)};
    Shape shape;
    for (int x = 0; x <= cells; ++x) {
        for (int z = 0; z <= cells; ++z) {
            const Vector2 uv = (corner + Vector2{float(x), float(z)} / cells) / TilesOfSide;
            const Vector2 at = PlaceOf(uv);
            shape.vertices.push_back({PointAt(at), Normal(at), uv, Color::White()});
            if (const int i = x * (cells + 1) + z; x < cells && z < cells)
                shape.indices.insert(shape.indices.end(), {i, i + 1, i + cells + 2, i, i + cells + 2, i + cells + 1});
        }
    }
    return shape;
}

}   // namespace mapmaker
