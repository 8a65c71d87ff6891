// What a log line costs the main thread while the log file is written, beside the formatting alone.

#include "bench.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/files/file.h"
#include "foundation/log/ec_log_file.h"
#include "script/entry_point_settings.h"

#include <filesystem>

namespace foundation {
namespace {

using namespace bench;

void Run()
{
    const std::string folder = std::filesystem::temp_directory_path() / ("bench-logging-" + std::to_string(getpid()));
    // The folder and the levels are set before ECLogFile starts, so the log is written into the
    // temporary folder that is deleted at the end.
    script::EntryPointSettings::AssetsPath = folder;
    script::EntryPointSettings::WriteLogFile = true;
    script::EntryPointSettings::WriteLogLevel = script::ECLogLevel::All;
    Log::SetEcho(false);
    ECLogFile::Touch();
    ECLogFile::UploadLogFileAndStartLog("ann");

    const std::string text = "LUA:the hero enters the valley, 12 objects loaded in 0.034 seconds";
    constexpr int lines = 1000;   // of a second; then the writer gets them
    // Builds the same lines in one string. The date is a constant, so the baseline has no share
    // for reading the clock or formatting the time.
    auto format = [&] {
        std::string log;
        for (int i = 0; i < lines; ++i)
            log.append("2026/01/05 07:05:03").append(": ").append(text).append("\n");
        Use(log);
    };
    for (LogKind kind : {LogKind::Message, LogKind::Error}) {
        auto write = [&] {
            for (int i = 0; i < lines; ++i)
                Log::Write(kind, text);
        };
        // Both functions handle `lines` lines per call, so the division gives the cost of one.
        const Times times = BestTimes(write, format, 1.5, ECLogFile::Finish) / lines;
        // The amount is the formatting's time plus a microsecond: with 0.2 µs for formatting it is
        // 1.2 µs a line.
        Report(kind == LogKind::Error ? "log line, an error" : "log line, a message", times, "formatting alone",
               {.amount = times.baseline + 1e-6});
    }
    Folder::Delete(folder);
}

}   // namespace
}   // namespace foundation

int main()
{
    engine::DescribeCore(engine::Registry::Instance());
    // Registered by hand after the core's classes, and before Run touches the log file.
    engine::Registry::Instance().Class<foundation::ECLogFile>();
    foundation::Run();
}
