#pragma once

#include "description.h"
#include "shape.h"

namespace mapmaker {

/// The bare ground of a map: a square of heights around the origin. The island's plain lies at height 0; only its shores
/// and the pond are lower.
class Land
{
public:
    static constexpr int Resolution = 257;           // heights along a side
    static constexpr float Lowest = -4, Span = 32;   // all heights lie within this
    static constexpr float PondLevel = -0.18f;

    explicit Land(const Description& map);

    /// From the origin to the square's edge.
    float Reach() const { return m_map.reach; }
    /// In rows along x.
    std::span<const float> Heights() const { return m_heights; }

    float Height(Vector2 at) const;
    Vector3 PointAt(Vector2 at) const { return {at.x, Height(at), at.y}; }
    Vector3 Normal(Vector2 at) const;
    /// Grass, road, sand or rock, without light.
    Color ColorAt(Vector2 at) const;
    /// To the edge of the nearest road; negative on it.
    float DistanceToRoad(Vector2 at) const;
    /// 0 on grass, 1 on the beach.
    float Sand(Vector2 at) const;
    /// Whether the land itself is in the way of a ray upwards from one of its points.
    bool Shades(const Vector3& point, const Vector3& direction) const;

    /// The terrain's own triangles, without those that slope down into water.
    Shape MakeWalkable() const;
    /// Texture coordinates run from 0 to 1 over the whole square.
    Vector2 PlaceOf(Vector2 uv) const { return (uv * 2 - Vector2::One()) * Reach(); }

private:
    Vector2 PlaceOfSample(int index) const;
    float Interpolate(const std::vector<float>& samples, Vector2 at) const;
    float DescribedHeight(Vector2 at, float inland) const;

    const Description& m_map;
    std::vector<float> m_heights;
    std::vector<float> m_inland;   // the distance to the coast at each height; negative in the sea
};

/// About -1 to 1, with bumps of this size.
float Bumps(Vector2 at, float size);

/// To the nearest point of the line through the points.
float DistanceToLine(Vector2 at, std::span<const Vector2> points);

/// From 0 at `from` to 1 at `to`, level at both.
inline float SmoothStep(float from, float to, float value)
{
    const float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

}   // namespace mapmaker
