#pragma once

#include "description.h"
#include "shape.h"

namespace mapmaker {

/// The bare ground of a map: a square around the origin, nowhere below height 0.
class Land
{
public:
    explicit Land(const Description& map) : m_map(map) {}

    /// From the origin to the square's edge.
    float Reach() const { return m_map.valley + 18; }

    float Height(Vector2 at) const;
    Vector3 PointAt(Vector2 at) const { return {at.x, Height(at), at.y}; }
    Vector3 Normal(Vector2 at) const;
    /// Grass, road or rock, without light.
    Color ColorAt(Vector2 at) const;
    /// To the edge of the nearest road; negative on it.
    float DistanceToRoad(Vector2 at) const;

    static constexpr int TilesOfSide = 6;
    static constexpr int TileCount = TilesOfSide * TilesOfSide;
    /// Texture coordinates run from 0 to 1 over the whole square.
    Shape MakeTile(int tile) const;
    Vector2 PlaceOf(Vector2 uv) const { return (uv * 2 - Vector2::One()) * Reach(); }

private:
    const Description& m_map;
};

/// To the nearest point of the line through the points.
float DistanceToLine(Vector2 at, std::span<const Vector2> points);

/// From 0 at `from` to 1 at `to`, level at both.
inline float SmoothStep(float from, float to, float value)
{
    const float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

}   // namespace mapmaker
