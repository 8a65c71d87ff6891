#include "foundation/time/ec_time_manager.h"
#include "net/game/ec_game_session.h"
#include "net/game/script_functions.h"
#include "script/script_values.h"

#include <ctime>

namespace net {

using foundation::ECTimeManager;

namespace {

ECTimeManager& ServerClock()
{
    return foundation::ECTimeManager::Instance();
}

/// The server's answer to a request tells its time. Counts from when the last frame of that protocol came.
void OnDealServerDataSend(std::uint32_t protocolId, double serverTime)
{
    if (std::optional<double> received = ECGameSession::Instance().ProtoCreateTime(protocolId))
        ServerClock().OnCmd_ServerTimeStamp(*received, serverTime, 0);
}

/// The low 16 bits of milliseconds: the device's time moved by `delta`, and the time since the start.
std::tuple<std::uint16_t, std::uint16_t> GetServerSendTime(double delta)
{
    return {Narrow<std::uint16_t>(delta + ECTimeManager::GetMillisecondsFromEpoch()),
            Narrow<std::uint16_t>(ECTimeManager::GetMillisecondsFromStart())};
}

double GetServerDeltaTime(double serverTime)
{
    return ECTimeManager::ServerDeltaTime = serverTime - ECTimeManager::GetMillisecondsFromEpoch();
}

/// Year, month, day, day of the week from Sunday, hour, minute and second in the device's time zone: now, or so many
/// seconds after the start of 1970 (UTC).
void SystemLocalTime(Arguments& in, Results& out)
{
    const bool isGiven = lua_isnumber(script::StateOf(in), 1);   // as a text, too
    const double time = isGiven ? std::floor(in.Number(1)) : static_cast<double>(ECTimeManager::GetSecondsFromEpochL());
    const auto seconds = Narrow<std::time_t>(time);
    std::tm local{};
    if (static_cast<double>(seconds) != time || !localtime_r(&seconds, &local))
        throw std::out_of_range("no year has a number for the time " + ToText(time));
    for (int part : {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_wday, local.tm_hour, local.tm_min,
                     local.tm_sec})
        out.Number(part);
}

}   // namespace

void DescribeServerTime(script::ScriptRegistry& r)
{
    r.Table("GameUtil")
        .Function("OnDealServerDataSend", OnDealServerDataSend)
        .Function("GetServerSendTime", GetServerSendTime)
        .Function("GetServerDeltaTime", GetServerDeltaTime)
        .Function("GetServerGMTTime", [] { return ServerClock().GetServerGMTTime(); })
        .Function("GetServerMillisecondsTime", [] { return ServerClock().GetServerMillisecondsTime(); })
        .Function("SetTimeZoneBias", [](int minutes) { ServerClock().SetTimeZoneBias(minutes); })
        .Function("SystemLocalTime", SystemLocalTime)
        .Function("GetMillisecondsFromEpoch", &ECTimeManager::GetMillisecondsFromEpoch)
        .Function("GetDateTime", [] { return std::to_string(Time::WallClock()); })
        .Function("GetTickCount", [] { return static_cast<std::int32_t>(Time::Ticks()); });
}

}   // namespace net
