#pragma once

#include "engine/maths/color.h"

#include <vector>

namespace engine {

/// A value over time: cubic between the keys, held before the first and after the last.
class Curve
{
public:
    struct Key
    {
        float time = 0;
        float value = 0;
        float inSlope = 0;    // value per second, on the side of the key before
        float outSlope = 0;   // on the side of the next key

        friend bool operator==(const Key&, const Key&) = default;
    };

    Curve() = default;
    /// Sorts the keys by time; two at one time make a jump, in the given order. `Curve({{0, 0}, {1, 1}})` has flat slopes:
    /// it eases in and out.
    explicit Curve(std::vector<Key> keys);
    /// Straight lines from key to key; the given slopes don't matter.
    static Curve Linear(std::vector<Key> keys);

    /// 0 without keys.
    float Evaluate(float time) const;
    /// Time of the last key, 0 without keys.
    float EndTime() const { return m_keys.empty() ? 0 : m_keys.back().time; }

    const std::vector<Key>& Keys() const { return m_keys; }
    /// Both raise std::out_of_range. Whoever replaces several keys one by one has them in order again at the end.
    const Key& KeyAt(int index) const;
    void SetKey(int index, const Key& key);

    friend bool operator==(const Curve&, const Curve&) = default;

private:
    std::vector<Key> m_keys;
};

/// Colours along 0..1, blended between the stops, held outside them.
class Gradient
{
public:
    struct Stop
    {
        float at = 0;
        Color color;

        friend bool operator==(const Stop&, const Stop&) = default;
    };

    Gradient() = default;
    /// Sorts the stops; two at one place make an edge, in the given order.
    explicit Gradient(std::vector<Stop> stops);

    const std::vector<Stop>& Stops() const { return m_stops; }
    /// White without stops.
    Color Evaluate(float at) const;

    friend bool operator==(const Gradient&, const Gradient&) = default;

private:
    std::vector<Stop> m_stops;
};

}   // namespace engine
