/*
 * Formats the text anew only when the rate's Update returns true; otherwise draws the last one.
 */
#include "client/fps.h"

#include "engine/maths/numbers.h"
#include "engine/text/gui.h"

namespace client {

void FPS::DrawGui()
{
    if (m_rate.Update())
        curFPS = "FPS:" + FormatNumber(m_rate.Value(), ".00");
    Gui::SetColor({1, 1, 1, 1});
    Gui::Label({480, 10, 200, 100}, curFPS, 28);
}

}   // namespace client
