#include "engine/maths/curve.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

Curve Curve::Linear(std::vector<Key> keys)
{
    for (std::size_t i = 1; i < keys.size(); ++i) {
        const float time = keys[i].time - keys[i - 1].time;
        const float slope = time > 0 ? (keys[i].value - keys[i - 1].value) / time : 0;
        keys[i - 1].outSlope = keys[i].inSlope = slope;
    }
    return Curve(std::move(keys));
}

float Curve::Evaluate(float time) const
{
    if (m_keys.empty())
        return 0;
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
    const_cast<Key&>(KeyAt(index)) = key;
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
    return next == m_stops.end() ? from.color : Lerp(from.color, next->color, (at - from.at) / (next->at - from.at));
}

}   // namespace engine
