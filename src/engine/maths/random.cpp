/*
 * Draws random numbers from a 64-bit state, and computes noise from coordinates alone, without
 * that state. Every draw advances the state through the same step, so the number of earlier draws
 * decides what a generator gives next.
 */
#include "engine/maths/random.h"

#include <bit>
#include <random>

namespace engine {

void Random::Seed(std::uint32_t seed)
{
    // Starting from 0 forgets all earlier draws; the step after the addition mixes the seed in.
    m_state = 0;
    Next();
    m_state += seed;
    Next();
}

// PCG32: a linear congruential generator whose best bits choose how the others are turned.
std::uint32_t Random::Next()
{
    const std::uint64_t old = m_state;
    m_state = old * 6364136223846793005u + 1442695040888963407u;
    const auto bits = static_cast<std::uint32_t>((old >> 18 ^ old) >> 27);
    return std::rotr(bits, static_cast<int>(old >> 59));
}

int Random::Int(int min, int end)
{
    if (end <= min)
        return min;
    // Unsigned subtraction keeps ranges wider than an int can hold. The product's upper half is
    // then 0 to count - 1: 0x80000000 with count 6 gives 3.
    const std::uint64_t count = static_cast<std::uint32_t>(end) - static_cast<std::uint32_t>(min);
    return static_cast<int>(min + static_cast<std::int64_t>(Next() * count >> 32));
}

Vector3 Random::InUnitSphere()
{
    // Points of the cube outside the ball are drawn again, so the number of draws varies.
    for (;;) {
        const float x = Float(-1, 1);
        const float y = Float(-1, 1);
        const Vector3 point{x, y, Float(-1, 1)};
        if (point.SquaredLength() <= 1)
            return point;
    }
}

Random& GlobalRandom()
{
    static Random random(std::random_device{}());
    return random;
}

float Noise(float x, float y)
{
    const float left = std::floor(x), bottom = std::floor(y);
    const float dx = x - left, dy = y - bottom;
    // Negative cells wrap: column -1 is 0xffffffff, and adding 1 gives 0, so neighbouring cells
    // agree on their shared corners.
    const auto column = Narrow<std::uint32_t>(left), row = Narrow<std::uint32_t>(bottom);

    // Every lattice point has one of the four diagonals as its slope.
    auto corner = [&](std::uint32_t i, std::uint32_t j) {
        std::uint32_t hash = (column + i) * 0x9e3779b1u ^ (row + j) * 0x85ebca77u;
        hash = (hash ^ hash >> 15) * 0x2c1b3c6du;
        const float fromX = dx - i, fromY = dy - j;
        return (hash >> 31 ? fromX : -fromX) + (hash >> 30 & 1 ? fromY : -fromY);
    };
    auto smooth = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float sx = smooth(dx);
    const float low = Lerp(corner(0, 0), corner(1, 0), sx);
    const float high = Lerp(corner(0, 1), corner(1, 1), sx);
    return Clamp01(Lerp(low, high, smooth(dy)) / 2 + 0.5f);
}

}   // namespace engine
