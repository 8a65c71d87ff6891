#pragma once

#include "engine/maths/vector.h"

namespace skills {

/// Whether a transform may be given a vector that was made of a designer's numbers: it is finite, and small enough for
/// products with other such vectors to be finite, too.
inline bool IsUsable(const engine::Vector3& v)
{
    constexpr float limit = 1e9f;
    return std::abs(v.x) < limit && std::abs(v.y) < limit && std::abs(v.z) < limit;
}

inline engine::Vector3 UsableOr(const engine::Vector3& v, const engine::Vector3& fallback = {})
{
    return IsUsable(v) ? v : fallback;
}

}   // namespace skills
