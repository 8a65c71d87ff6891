/*
 * Passes each message to the diverted writer or else the standard error stream, then to the
 * recorder, and last, on the main thread, to the handlers.
 */
#include "engine/core/log.h"

#include "engine/core/jobs/threads.h"

#include <atomic>
#include <cstdio>

namespace engine {

namespace {

std::atomic<bool> echoLog = true;
std::atomic<Log::Writer> echoWriter = nullptr;

std::function<void(LogKind, std::string_view)>& Recorder()
{
    // Never deleted, so that messages written while static objects are being destroyed still find
    // it.
    static auto& recorder = *new std::function<void(LogKind, std::string_view)>;
    return recorder;
}

}   // namespace

void Log::Write(LogKind kind, std::string_view text, std::string_view stack)
{
    // Read once, so that another thread can't make it null between the test and the call.
    if (const Writer writer = echoWriter) {
        writer(text, stack, kind);
    } else if (echoLog) {
        // Indexed by the number of the kind; the empty name at 3 leaves a plain message without a
        // prefix.
        static constexpr const char* names[] = {"error", "assert", "warning", "", "exception"};
        const char* name = names[static_cast<int>(kind)];
        std::string line = *name ? std::string("[") + name + "] " : std::string();
        line.append(text).append("\n");
        if (!stack.empty())
            line.append(stack).append("\n");
        std::fwrite(line.data(), 1, line.size(), stderr);
    }
    if (Recorder())
        Recorder()(kind, text);
    if (MainThread::IsCurrent() && !Received().IsEmpty())
        Received()(std::string(text), std::string(stack), kind);
}

void Log::Exception(const std::exception& exception, std::string_view stack)
{
    Write(LogKind::Exception, exception.what(), stack);
}

Log::Handlers& Log::Received()
{
    static Handlers& handlers = *new Handlers;
    return handlers;
}

void Log::SetRecorder(std::function<void(LogKind, std::string_view)> recorder)
{
    Recorder() = std::move(recorder);
}

void Log::SetEcho(bool echo)
{
    echoLog = echo;
}

void Log::DivertEcho(Writer writer)
{
    echoWriter = writer;
}

}   // namespace engine
