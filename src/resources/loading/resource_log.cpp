/*
 * Times the steps of loading and gathers them into one text, a line per event with the frame's
 * number in front. EnableLog starts a session with an empty text and closes it with the totals; in
 * between, the other methods add up seconds and hand their lines to Log. The creation of a bundle
 * is measured between a Begin and an End call that share a single start time, so such pairs can't
 * nest.
 */
#include "resources/loading/resource_log.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/maths/numbers.h"

namespace resources {

using engine::Time;

namespace {

std::string MillisecondsText(float seconds)
{
    return engine::ToText(seconds * 1000) + " ms";
}

}   // namespace

void ResourceLog::EnableLog(bool enable, bool print)
{
    // Set before the early return, so that a repeated call can change the printing without
    // emptying a running log.
    m_bPrintLog = print;
    if (enable == m_bEnableLog)
        return;
    m_bEnableLog = enable;
    if (enable) {
        m_logs = "===========Reslog==========\n";
        m_totalLoadTime = m_totalCreateFromMemoryImmediateEndTime = 0;
        return;
    }
    m_logs += "total load time: " + MillisecondsText(m_totalLoadTime) + "\n";
    m_logs += "total async load time: 0 ms\n";   // they overlap, and are not timed
    m_logs +=
        "total CreateFromMemoryImmediate time: " + MillisecondsText(m_totalCreateFromMemoryImmediateEndTime) + "\n";
}

void ResourceLog::Log(std::string_view text)
{
    std::string line = "F";
    line.append(std::to_string(engine::Frame::Number())).append(": ").append(text);
    m_logs += line + "\n";
    if (m_bPrintLog)
        engine::Log::Message(line);
}

void ResourceLog::LogStep(const char* step, std::string_view path)
{
    if (m_bEnableLog)
        Log(step + std::string(path) + "@ " + engine::ToText(static_cast<float>(Time::SinceStartup())));
}

void ResourceLog::LogSyncLoad(std::string_view path, double beginTime)
{
    if (!m_bEnableLog)
        return;
    // The difference is taken in double and narrowed afterwards: at 100000 seconds, neighbouring
    // floats lie about 8 ms apart.
    const auto seconds = static_cast<float>(Time::SinceStartup() - beginTime);
    m_totalLoadTime += seconds;
    Log("LoadRes: " + std::string(path) + " @ " + MillisecondsText(seconds));
}

void ResourceLog::LogCreateFromMemoryImmediateBegin()
{
    if (m_bEnableLog)
        m_createBeginTime = Time::SinceStartup();
}

void ResourceLog::LogCreateFromMemoryImmediateEnd(std::string_view path)
{
    if (!m_bEnableLog)
        return;
    const auto seconds = static_cast<float>(Time::SinceStartup() - m_createBeginTime);
    m_totalCreateFromMemoryImmediateEndTime += seconds;
    Log("CreateFromMemoryImmediate: " + std::string(path) + " @ " + MillisecondsText(seconds));
}

}   // namespace resources
