#pragma once

#include "engine/maths/vector.h"

#include <cstdint>

namespace engine {

/// Random numbers; the same seed gives the same row on every machine.
class Random
{
public:
    explicit Random(std::uint32_t seed) { Seed(seed); }

    void Seed(std::uint32_t seed);
    /// 32 random bits.
    std::uint32_t Next();

    /// 0 to 1, both included.
    float Fraction() { return (Next() >> 8) * (1.0f / 0xffffff); }
    /// Both ends included.
    float Float(float min, float max) { return Lerp(min, max, Fraction()); }
    /// `min` up to, not including, `end`; an empty range gives `min`.
    int Int(int min, int end);
    /// Evenly spread through the ball of radius 1.
    Vector3 InUnitSphere();

private:
    std::uint64_t m_state = 0;
};

/// The generator that everybody shares on the main thread. It starts differently in every run; whoever needs a row that
/// repeats has a generator of his own.
Random& GlobalRandom();

/// Gradient noise, 0 to 1 and 0.5 at whole coordinates; smooth, and the same for ever at the same point.
float Noise(float x, float y);

}   // namespace engine
