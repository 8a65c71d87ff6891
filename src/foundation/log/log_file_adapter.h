#pragma once

#include <cstddef>
#include <deque>
#include <string>

namespace foundation {

/// Lines that wait for the log file until somebody asks for them; the end of the program does. Main thread only.
class LogFileAdapter
{
public:
    /// Beyond this many the oldest line goes.
    static constexpr std::size_t MESSAGE_MAX_SIZE = 1'000'000;

    static void PushMsg(std::string msg);
    /// Writes the lines as plain messages, whatever the log's level, or drops them when file logging is off. Before the
    /// log has begun they go on waiting.
    static void LogAllMsgToFile();

private:
    inline static std::deque<std::string> m_arrMsgQueue;
};

}   // namespace foundation
