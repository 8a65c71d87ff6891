/*
 * Measures the frame rate: once a second of game time has passed, Update divides the frames
 * counted by the time actually taken, then starts again.
 */
#include "foundation/time/frame_rate.h"

#include "engine/core/frame.h"

namespace foundation {

using namespace engine;

bool FrameRate::Update()
{
    const float now = Time::Now();
    const bool isBegun = m_start != 0;
    if (isBegun && now < m_start + 1)
        return false;
    if (isBegun)
        m_value = static_cast<float>(Frame::Number() - m_startFrame) / (now - m_start);
    m_start = now;
    m_startFrame = Frame::Number();
    return isBegun;
}

}   // namespace foundation
