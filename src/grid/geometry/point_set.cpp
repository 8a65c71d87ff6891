/*
 * Keeps points in a hash of small squares, with the points of a bucket linked by number. Weld
 * searches the squares that the tolerance around a point reaches, and adds the point only if none
 * is near enough.
 */
#include "grid/geometry/point_set.h"

#include "engine/maths/numbers.h"

#include <bit>

namespace grid {

void PointSet::Clear(std::size_t expected)
{
    m_points.clear();
    m_next.clear();
    Rehash(expected);
}

// The plane is cut into squares of 32 tolerances, so that most points have all their near ones in one square.
std::int64_t PointSet::Square(double coordinate) const
{
    constexpr double allPositive = 0x1p40 + 0.37;   // the fraction keeps round numbers off the squares' edges
    return Narrow<std::int64_t>(coordinate * m_squaresPerUnit + allPositive);
}

std::size_t PointSet::Bucket(std::int64_t x, std::int64_t y) const
{
    const std::uint64_t mixed = std::uint64_t(x) * 0x9e3779b97f4a7c15 ^ std::uint64_t(y) * 0xc2b2ae3d27d4eb4f;
    // The product's higher bits depend on more of the input than its lowest ones; the mask needs a
    // power of two.
    return mixed >> 32 & (m_first.size() - 1);
}

void PointSet::Rehash(std::size_t expected)
{
    // For 100 expected points, 216 is rounded up to 256 buckets.
    m_first.assign(std::bit_ceil(2 * expected + 16), -1);
    for (int number = 0; number < std::ssize(m_points); ++number)
        Link(number);
}

void PointSet::Link(int number)
{
    int& first = m_first[Bucket(Square(m_points[number].x), Square(m_points[number].y))];
    m_next[number] = first;
    first = number;
}

int PointSet::Weld(Point point)
{
    // Growing comes first, since it changes which bucket a square belongs to.
    if (2 * m_points.size() >= m_first.size())
        Rehash(2 * m_points.size());

    // A tolerance is far smaller than a square, so each axis gives one or two squares.
    const std::int64_t xs[] = {Square(point.x - m_tolerance), Square(point.x + m_tolerance)};
    const std::int64_t ys[] = {Square(point.y - m_tolerance), Square(point.y + m_tolerance)};
    for (int i = 0; i <= (xs[0] != xs[1]); ++i) {
        for (int j = 0; j <= (ys[0] != ys[1]); ++j) {
            for (int number = m_first[Bucket(xs[i], ys[j])]; number >= 0; number = m_next[number]) {
                // Different squares can share a bucket, so the distance decides.
                if ((m_points[number] - point).SquaredMagnitude() < m_tolerance * m_tolerance)
                    return number;
            }
        }
    }
    const int number = static_cast<int>(m_points.size());
    m_points.push_back(point);
    m_next.push_back(-1);
    Link(number);
    return number;
}

}   // namespace grid
