/*
 * Keeps the game server's time as a difference from the device's clock, and a table of cooldowns.
 * SetServerTime turns a stamp into differences in milliseconds and in whole seconds, which the
 * getters add to the device's present time, so that the server's time runs on between stamps. Tick
 * lowers the cooldowns by the time it is given.
 */
#include "foundation/time/ec_time_manager.h"

#include "engine/maths/numbers.h"

#include <algorithm>
#include <cmath>
#include <ctime>

namespace foundation {

namespace {

const double startMilliseconds = ECTimeManager::GetMillisecondsFromEpoch();

}   // namespace

ECTimeManager::ECTimeManager()
{
    std::time_t now = GetSecondsFromEpochL();
    std::tm local{};
    localtime_r(&now, &local);
    // tm_gmtoff counts seconds east of UTC, so the sign is turned: -18000 in UTC-5 gives 300
    // minutes.
    m_iTimeZoneBias = static_cast<int>(-local.tm_gmtoff / 60);
}

double ECTimeManager::GetMillisecondsFromStart()
{
    return GetMillisecondsFromEpoch() - startMilliseconds;
}

void ECTimeManager::SetServerTime(double iSeverTime, double dRecvTime)
{
    const double now = GetMillisecondsFromEpoch();
    const double delay = dRecvTime != 0 ? now - dRecvTime : 0;
    m_dRecvTime = dRecvTime != 0 ? dRecvTime : now;
    m_iServerTime = iSeverTime;
    // With now 10000, a stamp of 50000 and a receive time of 9000, delay is 1000 and the
    // difference 41000: the server's time now reads 51000.
    m_iMilliSecError = delay + iSeverTime - now;
    // The two parts are cut off apart from each other, so that the result may be a second high.
    m_iTimeError = Narrow<int>(std::trunc(iSeverTime * 0.001) + std::trunc(delay * 0.001 + 0.05 - now * 0.001));
}

void ECTimeManager::OnCmd_ServerTimeStamp(double dRecvTime, double time, int /*shutdown_timestamp*/)
{
    SetServerTime(time, dRecvTime);
}

int ECTimeManager::GetServerGMTTime() const
{
    return Narrow<int>(m_iTimeError + GetSecondsFromEpoch());
}

double ECTimeManager::GetSeverTimeStampDelta() const
{
    return m_dRecvTime == 0 ? 0 : m_iServerTime + GetMillisecondsFromEpoch() - m_dRecvTime;
}

void ECTimeManager::SetCoolDownData(int cdidx, float curtime, float maxtime)
{
    CoolDownItem& item = CoolDownMap[cdidx];
    item.CurTime = curtime < 0 ? 0 : std::min(curtime, maxtime);
    item.MaxTime = maxtime;
}

const CoolDownItem* ECTimeManager::GetCoolDownData(int idx) const
{
    auto found = CoolDownMap.find(idx);
    return found == CoolDownMap.end() ? nullptr : &found->second;
}

bool ECTimeManager::Tick(float fDeltaTime)
{
    for (auto& [idx, item] : CoolDownMap) {
        // What has run out is passed by, since clamp needs an upper bound that is not below 0.
        // That bound also keeps a negative step from raising CurTime.
        if (item.CurTime > 0)
            item.CurTime = std::clamp(item.CurTime - fDeltaTime, 0.0f, item.CurTime);
    }
    return true;
}

}   // namespace foundation
