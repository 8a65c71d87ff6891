#pragma once

namespace foundation {

/// Settings of how entities move; scripts change them at any time.
struct XPhysicsConfig
{
    static constexpr float jump_time = 0.3f;   // seconds to the top of a jump
    static constexpr float jump_height = 1.5f;
    static constexpr float jump_speed = jump_height * 2 / jump_time;
    inline static float gravity = jump_speed / jump_time;   // of the block physics

    inline static float max_relative_height = 12;   // above the floor, for an entity that moves
    inline static float boss_max_height_rate = 1;   // factor on that for bosses
};

}   // namespace foundation
