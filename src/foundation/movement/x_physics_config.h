#pragma once

namespace foundation {

/// Settings of how entities move; scripts change them at any time.
struct XPhysicsConfig
{
    inline static float max_relative_height = 12;   // above the floor, for an entity that moves
    inline static float boss_max_height_rate = 1;   // factor on that for bosses
};

}   // namespace foundation
