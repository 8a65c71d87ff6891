/*
 * Reads whole files into memory, on the calling thread or on one of two workers, and can time the
 * reads. The asynchronous calls go through ReadOn, which runs LoadFile on a worker and hands the
 * stream to the callback there. All threads share one log, guarded by its mutex. The workers
 * belong to a component that the first call of Instance makes.
 */
#include "resources/loading/file_loader.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

#include <atomic>
#include <cassert>
#include <chrono>

namespace resources {

namespace {

// The flag is atomic so that LoadFile can test it without the mutex; the lines are touched only
// under the lock.
struct ReadLog
{
    struct LogLine
    {
        std::string file;
        double time;   // seconds
    };

    std::recursive_mutex mutex;   // a script may hear of a failed read in the log, and load something else
    std::vector<LogLine> m_logs;
    std::atomic<bool> m_logEnabled = false;
};

/// Never destroyed: the readers may work until the very end.
ReadLog& TheReadLog()
{
    static ReadLog& log = *new ReadLog;
    return log;
}

void ReadOn(SingleThreadWorker& worker, std::string filePath, FileLoader::Callback onFinish)
{
    worker.StartTask([filePath = std::move(filePath), onFinish = std::move(onFinish)] {
        // Starts out null and stays so when the read fails, so the callback hears of failures as
        // well.
        FileStream stream;
        RunLogged([&] { stream = FileLoader::LoadFile(filePath); });
        onFinish(std::move(stream));
    });
    // In this mode the callback may have run before the asynchronous call returns, so callers must
    // have their state ready beforehand.
    if (Time::IsFollowingFrames())
        worker.WaitUntilIdle();
}

}   // namespace

FileLoader& FileLoader::Instance()
{
    // The check and the creation below have no lock; two threads here could make two objects.
    assert(MainThread::IsCurrent());
    if (!m_instance) {
        GameObject& object = GameObject::Create("FileLoader");
        object.KeepOverSceneLoads();
        m_instance = &object.Add<FileLoader>();
    }
    return *m_instance;
}

FileStream FileLoader::LoadFileRaw(const std::string& filePath)
{
    try {
        return std::make_shared<AFileMemoryStream>(AFileWrapper::af_OpenRead(filePath));
    } catch (const std::exception& exception) {
        Log::Error("load asset ailed:" + filePath + "," + exception.what());
        return nullptr;
    }
}

FileStream FileLoader::LoadFile(const std::string& filePath)
{
    ReadLog& log = TheReadLog();
    if (!log.m_logEnabled)
        return LoadFileRaw(filePath);

    using Clock = std::chrono::steady_clock;
    // Held during the whole read, which is what makes timed reads take turns. The clock starts
    // after it, so waiting for another thread isn't counted.
    std::lock_guard lock(log.mutex);
    const Clock::time_point start = Clock::now();
    FileStream stream = LoadFileRaw(filePath);
    // A failed read leaves no line.
    if (stream)
        log.m_logs.push_back({filePath, std::chrono::duration<double>(Clock::now() - start).count()});
    return stream;
}

void FileLoader::AsyncLoadFile(std::string filePath, Callback onFinish)
{
    ReadOn(Instance().m_worker, std::move(filePath), std::move(onFinish));
}

void FileLoader::AsyncLoadFileForMap(std::string filePath, Callback onFinish)
{
    ReadOn(Instance().m_workerForMap, std::move(filePath), std::move(onFinish));
}

void FileLoader::EnableLog(bool enabled)
{
    ReadLog& log = TheReadLog();
    // Waits for a timed read in progress on another thread. Switching off keeps the lines, so
    // GetLog still works afterwards.
    std::lock_guard lock(log.mutex);
    log.m_logEnabled = enabled;
    if (enabled)
        log.m_logs.clear();
}

std::string FileLoader::GetLog()
{
    ReadLog& log = TheReadLog();
    std::lock_guard lock(log.mutex);
    std::string text = "=============iolog=============\n";
    double total = 0;
    for (const ReadLog::LogLine& line : log.m_logs) {
        // Times are kept in seconds and shown in milliseconds: 0.25 becomes 250.
        text += line.file + " @ " + ToText(line.time * 1000) + " ms\n";
        total += line.time;
    }
    return text + "total time: " + ToText(total * 1000) + " ms\n";
}

void FileLoader::Destroyed()
{
    // Stopped readers drop what they haven't begun, and somebody would wait for it for ever.
    if (Frame::IsQuitting())
        return;
    // Lets both readers finish what is queued, so that pending callbacks are still called before
    // the workers go.
    m_worker.WaitUntilIdle();
    m_workerForMap.WaitUntilIdle();
}

void FileLoader::Quitting()
{
    m_worker.Stop();
    m_workerForMap.Stop();
}

}   // namespace resources
