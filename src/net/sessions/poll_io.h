#pragma once

#include "net/sessions/session.h"

#include <functional>

namespace net {

/// The one thread that serves every socket of the client. How the network's threads work together is told at the head of
/// poll_io.cpp.
class PollIO
{
public:
    // Main thread.

    /// Connects the session and serves it to its end. Starts the thread unless it runs.
    static void Open(std::shared_ptr<Session> session);
    /// Ends all sessions and the thread, and waits for that.
    static void CloseIO();
    /// What the thread does every so often while it runs, in place of what it was told before.
    static void Repeat(std::chrono::milliseconds period, std::function<void()> action);

    /// Makes the thread look at its sessions at once. Any thread.
    static void Wake();
};

}   // namespace net
