#pragma once

#include <cstdint>

namespace foundation {

/// Frames a second, measured over at least a second of game time.
class FrameRate
{
public:
    /// Once a frame. True when a measurement has ended: Value is new.
    bool Update();
    float Value() const { return m_value; }
    /// Forgets what has been measured.
    void Restart() { *this = {}; }

private:
    float m_start = 0;   // of the measurement; 0: the next frame begins one
    std::int64_t m_startFrame = 0;
    float m_value = 0;
};

}   // namespace foundation
