#pragma once

#include "engine/core/frame.h"

#include <unordered_map>

namespace foundation {

using namespace engine;

/// Seconds; counted down by the client clock.
struct CoolDownItem
{
    float CurTime = 0;   // left
    float MaxTime = 0;   // the full length
};

/// The client clock: the device's time, the game server's time as its last time stamp tells it, and the cooldowns.
///
/// All times count from the start of 1970, UTC. The static functions may be called on any thread.
class ECTimeManager
{
public:
    /// The client's one clock, which ECGame ticks.
    static ECTimeManager& Instance()
    {
        static ECTimeManager& clock = *new ECTimeManager;
        return clock;
    }

    ECTimeManager();

    static std::int64_t GetSecondsFromEpochL() { return Time::WallClock() / 1000; }
    static double GetSecondsFromEpoch() { return GetMillisecondsFromEpoch() / 1000; }
    static double GetMillisecondsFromEpoch() { return static_cast<double>(Time::WallClock()); }
    /// Since the client started.
    static double GetSecondsFromStart() { return GetMillisecondsFromStart() / 1000; }
    static double GetMillisecondsFromStart();

    /// The server's time in milliseconds was `iSeverTime` at `dRecvTime`, which is the device's time in milliseconds when
    /// the stamp arrived or when its request was sent; 0: now.
    void SetServerTime(double iSeverTime, double dRecvTime);
    /// The same for the server's own message. Nothing is done about an announced shutdown.
    void OnCmd_ServerTimeStamp(double dRecvTime, double time, int shutdown_timestamp);

    // The device's time until the first stamp came.
    double GetServerMillisecondsTime() const { return GetMillisecondsFromEpoch() + m_iMilliSecError; }
    /// Whole seconds; may be one ahead.
    int GetServerGMTTime() const;
    /// Milliseconds of the server's time, for records; 0 until the first stamp came.
    double GetSeverTimeStampDelta() const;

    /// Minutes to add to local time to get UTC; at the start the device's: -480 in UTC+8.
    int GetTimeZoneBias() const { return m_iTimeZoneBias; }
    void SetTimeZoneBias(int minutes) { m_iTimeZoneBias = minutes; }

    /// Sets how many seconds are left, within 0 and `maxtime`, and the full length.
    void SetCoolDownData(int cdidx, float curtime, float maxtime);
    /// Null when this cooldown was never set; afterwards it stays in place.
    const CoolDownItem* GetCoolDownData(int idx) const;
    /// Counts the cooldowns down.
    bool Tick(float fDeltaTime);

    static float TimeScale() { return Time::Scale(); }
    static void SetTimeScale(float scale) { Time::SetScale(scale); }

    /// A second clock for challenges, set to whole seconds.
    static void SetChallengeServerTime(std::int64_t nTime) { ChallengeTimeError = GetSecondsFromEpochL() - nTime; }
    static std::int64_t GetChallengeServerTime() { return GetSecondsFromEpochL() - ChallengeTimeError; }

    inline static std::uint8_t MoveStampSn = 0;   // of the host's move records; set by scripts
    inline static double ServerDeltaTime = 0;     // milliseconds; what scripts were last told

private:
    inline static std::int64_t ChallengeTimeError = 0;

    double m_dRecvTime = 0;   // 0: no stamp yet
    double m_iServerTime = 0;
    double m_iMilliSecError = 0;   // server minus device, milliseconds
    int m_iTimeError = 0;          // the same in whole seconds
    int m_iTimeZoneBias = 0;
    std::unordered_map<int, CoolDownItem> CoolDownMap;
};

}   // namespace foundation
