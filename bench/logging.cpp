// What a log line costs the main thread while the log file is written, beside the formatting alone.

#include "client/lua/entry_point_settings.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/files/file.h"
#include "foundation/ec_log_file.h"

#include <benchmark/benchmark.h>
#include <filesystem>

namespace foundation {
namespace {

const std::string text = "LUA:the hero enters the valley, 12 objects loaded in 0.034 seconds";
constexpr int lines = 1000;   // of a second; then the writer gets them

void FormattingAlone(benchmark::State& state)
{
    for (auto _ : state) {
        std::string log;
        for (int i = 0; i < lines; ++i)
            log.append("2026/01/05 07:05:03").append(": ").append(text).append("\n");
        benchmark::DoNotOptimize(log.data());
    }
    state.SetItemsProcessed(state.iterations() * lines);
}
BENCHMARK(FormattingAlone);

/// A log file that is written while the program runs.
struct RunningLog
{
    RunningLog()
    {
        DescribeCore(Registry::Instance());
        Registry::Instance().Class<ECLogFile>();
        client::EntryPointSettings::AssetsPath = folder;
        client::EntryPointSettings::WriteLogFile = true;
        client::EntryPointSettings::WriteLogLevel = client::ECLogLevel::All;
        Log::SetEcho(false);
        ECLogFile::Touch();
        ECLogFile::UploadLogFileAndStartLog("ann");
    }
    ~RunningLog() { Folder::Delete(folder); }

    const std::string folder = std::filesystem::temp_directory_path() / ("bench-logging-" + std::to_string(getpid()));
};

void LogLine(benchmark::State& state, LogKind kind)
{
    static const RunningLog log;
    for (auto _ : state) {
        for (int i = 0; i < lines; ++i)
            Log::Write(kind, text);
        state.PauseTiming();
        ECLogFile::Finish();
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * lines);
}
BENCHMARK_CAPTURE(LogLine, Message, LogKind::Message);
BENCHMARK_CAPTURE(LogLine, Error, LogKind::Error);

}   // namespace
}   // namespace foundation

BENCHMARK_MAIN();
