/*
 * Finds the two neighbours of a time by binary search in a sorted list and blends between them,
 * for numbers with slopes and for colours without. Both classes sort once, on construction, and
 * their Evaluate relies on that order.
 */
#include "engine/maths/curve.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys))
{
    std::ranges::stable_sort(m_keys, {}, &Key::time);
}

Curve Curve::Linear(std::vector<Key> keys)
{
    Curve curve(std::move(keys));
    for (std::size_t i = 1; i < curve.m_keys.size(); ++i) {
        Key &from = curve.m_keys[i - 1], &to = curve.m_keys[i];
        const float time = to.time - from.time;
        // With both slopes equal to the line's own, the cubic becomes that line. Keys at one time
        // get 0 instead of a division by zero.
        from.outSlope = to.inSlope = time > 0 ? (to.value - from.value) / time : 0;
    }
    return curve;
}

float Curve::Evaluate(float time) const
{
    if (m_keys.empty())
        return 0;
    // The first key strictly later, so at the time of a jump the last of its keys already counts.
    const auto next =
        std::upper_bound(m_keys.begin(), m_keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (next == m_keys.begin())
        return next->value;
    const Key& from = next[-1];
    if (next == m_keys.end())
        return from.value;

    // The search leaves from.time <= time < next->time, so the span is never 0.
    const float span = next->time - from.time;
    const float u = (time - from.time) / span;
    const float blend = u * u * (3 - 2 * u);
    const float slopes = from.outSlope * (1 - u) - next->inSlope * u;
    // From (0, 0) to (1, 1) at 0.25, the blend is 0.15625, which is the result with flat slopes.
    // Slopes of 1 add 0.5 * 0.25 * 0.75 = 0.09375, giving 0.25 as on a straight line.
    return from.value + (next->value - from.value) * blend + slopes * span * u * (1 - u);
}

const Curve::Key& Curve::KeyAt(int index) const
{
    if (index < 0 || index >= static_cast<int>(m_keys.size()))
        throw std::out_of_range("curve: key " + std::to_string(index) + " asked for, it has " +
                                std::to_string(m_keys.size()));
    return m_keys[index];
}

void Curve::SetKey(int index, const Key& key)
{
    // Doesn't sort again; the times must be back in order before the next Evaluate.
    const_cast<Key&>(KeyAt(index)) = key;
}

Gradient::Gradient(std::vector<Stop> stops) : m_stops(std::move(stops))
{
    std::ranges::stable_sort(m_stops, {}, &Stop::at);
}

Color Gradient::Evaluate(float at) const
{
    if (m_stops.empty())
        return Color::White();
    const auto next =
        std::upper_bound(m_stops.begin(), m_stops.end(), at, [](float t, const Stop& stop) { return t < stop.at; });
    if (next == m_stops.begin())
        return next->color;
    const Stop& from = next[-1];
    // `next` lies strictly after `from`, so the divisor is above 0.
    return next == m_stops.end() ? from.color : Lerp(from.color, next->color, (at - from.at) / (next->at - from.at));
}

}   // namespace engine
