#pragma once

#include "engine/core/scene/component.h"

namespace engine {

/// The jobs and timed calls that components host. Private to the core; components reach it through themselves.
class Jobs
{
public:
    static JobHandle Start(Component& host, Job job);
    static bool IsRunning(std::uint64_t id);
    static void Stop(std::uint64_t id);
    static void StopAll(const Component& host);

    static void CallLater(Component& host, std::string method, float seconds);
    static void CancelCalls(const Component& host);

    /// Timed calls that are due, then the waiting jobs.
    static void Run();
    /// Those that wait for the end of the frame.
    static void RunEndOfFrame();
};

}   // namespace engine
