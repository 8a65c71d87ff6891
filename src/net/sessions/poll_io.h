#pragma once

#include "engine/files/descriptor.h"

#include <chrono>
#include <functional>
#include <memory>
#include <poll.h>
#include <utility>

namespace net {

class Session;

using engine::Descriptor;

/// The one thread that serves every socket of the client, and the base of what it serves: a Session or a PassiveIO. How
/// the network's threads work together is told at the head of poll_io.cpp.
class PollIO
{
public:
    using Clock = std::chrono::steady_clock;

    // Any thread.

    /// Starts the thread unless it runs.
    static void Init();
    /// Connects the session and serves it to its end. Starts the thread unless it runs.
    static void Open(std::shared_ptr<Session> session);
    /// Serves an object that has its socket already, from the thread's next pass on.
    static void Register(std::shared_ptr<PollIO> io);
    /// What the thread does every so often while it runs, in place of what it was told before.
    static void Repeat(std::chrono::milliseconds period, std::function<void()> action);
    /// Makes the thread look at its objects at once.
    static void Wake();

    /// Ends all objects and the thread, and waits for that. Not on that thread.
    static void CloseIO();

    virtual ~PollIO() = default;

    // Called by the poll thread.

    /// Before each wait: ends an object that was closed or is overdue; sends what it can.
    virtual void Tend(Clock::time_point now) = 0;
    /// What to wait for; Serve is called when it has come.
    virtual pollfd Wanted() const = 0;
    /// By when Tend is to be called again.
    virtual Clock::time_point Deadline() const { return Clock::time_point::max(); }
    virtual void Serve() = 0;
    /// Closes the socket.
    virtual void End() = 0;
    virtual bool IsOver() const = 0;
};

}   // namespace net
