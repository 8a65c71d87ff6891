/*
 * Connects the plugged task system with the client. Init hands it the clock, the time zone and a
 * way to answer the server; the two OnCmd functions cut a payload into its parts and pass these
 * on. Without a system a payload is still read, then dropped.
 */
#include "net/game/task_interface.h"

#include "engine/core/log.h"
#include "foundation/time/ec_time_manager.h"
#include "net/game/ec_game_session.h"
#include "net/unused/commands.h"

namespace net {

namespace {

std::uint32_t GetCurTime()
{
    return static_cast<std::uint32_t>(foundation::ECTimeManager::Instance().GetServerGMTTime());
}

std::int32_t GetTimeZoneBias()
{
    return foundation::ECTimeManager::Instance().GetTimeZoneBias();
}

void NotifyServer(std::string_view message)
{
    // The text is copied into the command, so the caller's view need last no longer than this
    // call.
    ECGameSession::Instance().SendGameData(CommandOf(cmd_task_notify{std::string(message)}));
    Log::Message("NotifyServer");
}

}   // namespace

void TaskInterface::Describe(ClassRecord<TaskInterface>& c)
{
    c.Static("Init", &TaskInterface::Init);
    c.Static("OnCmd_TaskData", &TaskInterface::OnCmd_TaskData);
    c.Static("OnCmd_HostTaskData", &TaskInterface::OnCmd_HostTaskData);
}

void TaskInterface::Init()
{
    if (m_system)
        m_system->SetCallBacks({GetCurTime, GetTimeZoneBias, NotifyServer});
    else
        Log::Warning("there is no task system: the game runs without quests");
}

void TaskInterface::OnCmd_TaskData(BinaryReader& payload)
{
    // The reads must keep this order, since each begins where the last one ended.
    const std::string activeList(payload.ReadCounted<std::uint32_t>());
    const std::string finishedList(payload.ReadCounted<std::uint32_t>());
    const std::string finishedTimeList(payload.ReadCounted<std::uint32_t>());
    const auto timestamp = payload.Read<std::int32_t>();
    if (m_system)
        m_system->InitInterface(activeList, finishedList, finishedTimeList, timestamp);
}

void TaskInterface::OnCmd_HostTaskData(BinaryReader& payload)
{
    // The count has 16 bits here, so it goes up to 65535. The system gets a view, not a copy.
    const std::string_view notification = payload.ReadCounted<std::uint16_t>();
    if (m_system)
        m_system->OnServerNotify(notification);
}

}   // namespace net
