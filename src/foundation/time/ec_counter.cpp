/*
 * Counts seconds or ticks, depending on the constructor used, and raises the event through Trigger
 * when the goal is reached.
 */
#include "foundation/time/ec_counter.h"

namespace foundation {

bool ECCounter::Tick(float deltaTime)
{
    if (m_bPause)
        return false;
    if (m_fPeriodTime > 0)
        m_fElapsedTime += deltaTime;
    else if (m_iTotalTick >= 1)
        ++m_iCurTick;

    // A counter of ticks has 0 for both times, so without the first test it would fire at once.
    bool isTime = m_fElapsedTime > 0 && m_fElapsedTime >= m_fPeriodTime;
    bool isCounted = m_iTotalTick >= 1 && m_iCurTick >= m_iTotalTick;
    if (!isTime && !isCounted)
        return false;
    Trigger();
    return true;
}

bool ECCounter::IncCounter(int iCount)
{
    if (m_iTotalTick == 0 || m_bPause)
        return false;
    m_iCurTick += iCount;
    if (m_iCurTick < m_iTotalTick)
        return false;
    Trigger();
    return true;
}

void ECCounter::Trigger()
{
    // Handlers run before the state is cleared, so SetLoop called in one still decides about the
    // pause below. Time beyond the period isn't carried over.
    EventTrigger();
    m_fElapsedTime = 0;
    m_iCurTick = 0;
    m_bPause = !m_bLoop;
}

void ECCounter::Reset()
{
    m_fPeriodTime = 0;
    m_fElapsedTime = 0;
    m_iTotalTick = 0;
    m_iCurTick = 0;
}

void ECCounter::Restart()
{
    m_fElapsedTime = 0;
    m_iCurTick = 0;
    m_bPause = false;
}

}   // namespace foundation
