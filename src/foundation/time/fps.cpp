/*
 * Counts frames between two moments at least a second of game time apart and draws the rate. The
 * label's text is built anew only when Update reports a finished measurement.
 */
#include "foundation/time/fps.h"

#include "engine/core/frame.h"
#include "engine/maths/numbers.h"
#include "engine/text/gui.h"

namespace foundation {

bool FrameRate::Update()
{
    const float now = Time::Now();
    const bool isBegun = m_start != 0;
    if (isBegun && now < m_start + 1)
        return false;
    if (isBegun)
        m_value = static_cast<float>(Frame::Number() - m_startFrame) / (now - m_start);
    // One measurement's end is the next one's start, so no frame is lost between them.
    m_start = now;
    m_startFrame = Frame::Number();
    return isBegun;
}

void FPS::DrawGui()
{
    if (m_rate.Update())
        curFPS = "FPS:" + FormatNumber(m_rate.Value(), ".00");
    Gui::SetColor({1, 1, 1, 1});
    Gui::Label({480, 10, 200, 100}, curFPS, 28);
}

}   // namespace foundation
