#pragma once

#include "engine/maths/color.h"

#include <ostream>

// For tests that look at pixels.
namespace engine {

inline void PrintTo(Color32 c, std::ostream* out)
{
    *out << "(" << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ", " << int(c.a) << ")";
}

inline constexpr Color32 black{0, 0, 0, 255};
inline constexpr Color32 white{255, 255, 255, 255};
inline constexpr Color32 red{255, 0, 0, 255};
inline constexpr Color32 green{0, 255, 0, 255};
inline constexpr Color32 blue{0, 0, 255, 255};

}   // namespace engine
