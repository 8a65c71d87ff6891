#pragma once

#include "engine/maths/random.h"
#include "engine/maths/vector.h"

#include <cmath>
#include <vector>

namespace grid {

using namespace engine;

/// A point of the grid's plane. `==` is exact.
struct Point
{
    static constexpr double PRECISION = 1e-8;

    double x = 0;
    double y = 0;

    /// Equal for the purpose of joining segments.
    static bool EqualsBoth(Point a, Point b)
    {
        return std::abs(a.x - b.x) < PRECISION && std::abs(a.y - b.y) < PRECISION;
    }
    static Point Lerp(Point a, Point b, double t) { return a + (b - a) * t; }
    static double Distance(Point a, Point b) { return (a - b).magnitude(); }

    Point Offset(double dx, double dy) const { return {x + dx, y + dy}; }
    double SquaredMagnitude() const { return x * x + y * y; }
    double magnitude() const { return std::sqrt(SquaredMagnitude()); }
    /// Zero stays zero.
    Point normalized() const { return magnitude() > 0 ? *this / magnitude() : Point(); }
    Vector2 vector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
    Vector3 vector3() const { return {static_cast<float>(x), static_cast<float>(y), 0}; }

    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
    friend Point operator-(Point a) { return {-a.x, -a.y}; }
    friend Point operator*(Point a, double factor) { return {a.x * factor, a.y * factor}; }
    friend Point operator/(Point a, double divisor) { return {a.x / divisor, a.y / divisor}; }
    friend auto operator<=>(const Point&, const Point&) = default;
};

/// Above 0 when `b` points to the left of `a`.
inline double Turn(Point a, Point b)
{
    return a.x * b.y - a.y * b.x;
}

struct Segment
{
    Point start;
    Point end;
    bool border = false;    // on the outer edge of the grid
    bool deleted = false;   // ignored when cells are built

    double magnitude() const { return Point::Distance(start, end); }

    /// In pieces of equal length. Unless it is a border, their joints swing out to a random side, in the middle by about
    /// `waveAmount` times its length.
    std::vector<Segment> Subdivide(int divisions, double waveAmount, Random& random) const;
};

}   // namespace grid
