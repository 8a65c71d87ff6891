#pragma once

#include "engine/maths/numbers.h"
#include "foundation/log/ec_debug.h"

namespace entities {

/// The clock by which all of the host's moves report to the server. Each adds its dt in every tick.
struct ECHostComponentInfo
{
    inline static float m_fSyncPushMoveTimer = 0;        // seconds
    static constexpr float fSyncPushMoveFreq = 0.082f;   // seconds between two reports

    /// The server drives the host: its joystick move only reports the stick, and runs beside another move.
    inline static bool MOVE_BY_SERVER = false;

    /// Whether a report is due.
    static bool SyncTimer() { return m_fSyncPushMoveTimer > fSyncPushMoveFreq; }
    /// The use time: the timer in milliseconds, rounded up, as 16 bits.
    static std::uint16_t PackagedDeltaTime() { return engine::Narrow<std::uint16_t>(UseTime()); }
    static void RestHostComponentInfo() { m_fSyncPushMoveTimer = 0; }

    /// After a report: takes the use time off the timer, or zeroes it after a stop. Nothing while reports are silenced.
    static void Settle(bool bStop)
    {
        if (!foundation::ECDebug::IsClientMove)
            m_fSyncPushMoveTimer = bStop ? 0 : m_fSyncPushMoveTimer - UseTime() * 0.001f;
    }

private:
    static float UseTime() { return std::max(0.0f, std::ceil(m_fSyncPushMoveTimer * 1000)); }
};

}   // namespace entities
