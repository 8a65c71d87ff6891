#pragma once

#include "engine/core/event_list.h"

#include <exception>
#include <string>
#include <string_view>

namespace engine {

/// The numbers are those of the platform: scripts and the native library pass them.
enum class LogKind
{
    Error = 0,
    Assert = 1,
    Warning = 2,
    Message = 3,
    Exception = 4
};

/// The engine's log. Any thread may write; handlers hear of messages written on the main thread, at once.
class Log
{
public:
    static void Write(LogKind kind, std::string_view text, std::string_view stack = {});

    static void Message(std::string_view text) { Write(LogKind::Message, text); }
    static void Warning(std::string_view text) { Write(LogKind::Warning, text); }
    static void Error(std::string_view text, std::string_view stack = {}) { Write(LogKind::Error, text, stack); }
    static void Exception(const std::exception& exception, std::string_view stack = {});

    /// Text, stack, kind.
    using Handlers = EventList<const std::string&, const std::string&, LogKind>;
    static Handlers& Received();

    /// For a tool that keeps the whole log: hears every message, on the thread that writes it. Set before other threads
    /// start.
    static void SetRecorder(std::function<void(LogKind, std::string_view text)> recorder);

    /// Whether messages are written to the standard error stream too (on at the start).
    static void SetEcho(bool echo);
    /// Gives every message to `writer`, on the thread that writes it, in place of that echo; null ends it. Any thread.
    using Writer = void (*)(std::string_view text, std::string_view stack, LogKind kind);
    static void DivertEcho(Writer writer);
};

/// Runs what must not keep others from their turn: an exception that leaves it is logged and goes no further.
template <class F>
void RunLogged(F&& work)
{
    try {
        work();
    } catch (const std::exception& exception) {
        Log::Exception(exception);
    }
}

}   // namespace engine
