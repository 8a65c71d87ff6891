#pragma once

#include "engine/core/event_list.h"

namespace foundation {

using namespace engine;

/// Raises its event after a period of seconds, or after a number of ticks; once, unless it loops.
class ECCounter
{
public:
    explicit ECCounter(float fPeriodTime) : m_fPeriodTime(fPeriodTime) {}
    explicit ECCounter(int iTotalTick) : m_iTotalTick(iTotalTick) {}

    /// One tick that lasted `deltaTime` seconds; true when the event was raised.
    bool Tick(float deltaTime);
    /// Several ticks at once; never raises the event of a counter of seconds.
    bool IncCounter(int iCount);

    void SetPause(bool pause) { m_bPause = pause; }
    void SetLoop(bool loop) { m_bLoop = loop; }
    /// Counts nothing from now on: forgets the period and the number of ticks too.
    void Reset();
    /// Begins anew, also after a pause or the end.
    void Restart();

    EventList<> EventTrigger;

private:
    void Trigger();

    float m_fPeriodTime = 0;   // seconds; 0: counts ticks
    float m_fElapsedTime = 0;
    int m_iTotalTick = 0;
    int m_iCurTick = 0;
    bool m_bPause = false;
    bool m_bLoop = false;
};

}   // namespace foundation
