#pragma once

#include <string>
#include <string_view>

namespace resources {

/// What loading did in which frame, kept for scripts to read. Main thread only.
class ResourceLog
{
public:
    /// Switching on empties the log, switching off ends it with the totals. `print`: lines go to the engine's log too.
    static void EnableLog(bool enable, bool print);
    static const std::string& GetLog() { return m_logs; }
    /// Adds the line "F12: text", with the frame's number.
    static void Log(std::string_view text);

    /// Around the creation of a bundle on the main thread.
    static void LogCreateFromMemoryImmediateBegin();
    static void LogCreateFromMemoryImmediateEnd(std::string_view path);

protected:
    static bool IsLogging() { return m_bEnableLog; }
    /// While the log is on: the step, the path and the time.
    static void LogStep(const char* step, std::string_view path);
    /// While the log is on: a synchronous request that began at this time has ended.
    static void LogSyncLoad(std::string_view path, double beginTime);

private:
    inline static bool m_bEnableLog = false;
    inline static bool m_bPrintLog = false;
    inline static std::string m_logs;
    // In seconds.
    inline static float m_totalLoadTime = 0;
    inline static float m_totalCreateFromMemoryImmediateEndTime = 0;
    inline static double m_createBeginTime = 0;
};

}   // namespace resources
