#pragma once

#include "grid/geometry/point.h"

#include <cstdint>

namespace grid {

/// Numbers points in the order of their arrival, and finds those nearer than a tolerance by a hash. Keeps its memory.
class PointSet
{
public:
    explicit PointSet(double tolerance = Point::PRECISION)
        : m_tolerance(tolerance), m_squaresPerUnit(1 / (32 * tolerance))
    {}

    /// `expected`: about how many points will come.
    void Clear(std::size_t expected = 0);
    /// The number of the point that is there already, else that of the new one.
    int Weld(Point point);

    const std::vector<Point>& Points() const { return m_points; }

private:
    std::int64_t Square(double coordinate) const;
    std::size_t Bucket(std::int64_t x, std::int64_t y) const;
    void Rehash(std::size_t expected);
    void Link(int number);

    double m_tolerance;
    double m_squaresPerUnit;
    std::vector<Point> m_points;
    std::vector<int> m_next;    // by point: the next one in its bucket, or -1
    std::vector<int> m_first;   // by bucket; a power of two of them
};

}   // namespace grid
