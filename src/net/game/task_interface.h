#pragma once

#include "net/bytes/binary_stream.h"

namespace net {

/// What a task system asks of the client, on the main thread.
struct TaskCallBacks
{
    std::uint32_t (*GetCurTime)();       // the server's, in seconds since 1970
    std::int32_t (*GetTimeZoneBias)();   // minutes to add to local time to get UTC
    void (*NotifyServer)(std::string_view message);
};

/// The rules of quests and tasks. The server keeps the player's state and sends it in forms that only they know. The
/// client has none of its own: a game brings its task system along and gives it to TaskInterface.
class TaskSystem
{
public:
    virtual ~TaskSystem() = default;

    /// Comes first. May come again.
    virtual void SetCallBacks(const TaskCallBacks& callBacks) = 0;

    // The bytes are valid during the call.

    /// The player's whole state.
    virtual void InitInterface(std::string_view activeList, std::string_view finishedList,
                               std::string_view finishedTimeList, std::int32_t timestamp) = 0;
    virtual void OnServerNotify(std::string_view notification) = 0;
};

/// Through which scripts start the task system and hand it what the server sends.
class TaskInterface
{
public:
    static void Describe(ClassRecord<TaskInterface>& c);

    /// Before scripts start; it must outlive them. Without one, what is for it is dropped.
    static void Plug(TaskSystem* system) { m_system = system; }

    static void Init();
    // Both read a payload from behind its command, and raise MarshalException when it ends too early.
    static void OnCmd_TaskData(BinaryReader& payload);
    static void OnCmd_HostTaskData(BinaryReader& payload);

private:
    inline static TaskSystem* m_system = nullptr;
};

}   // namespace net
