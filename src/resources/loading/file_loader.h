#pragma once

#include "engine/core/scene/component.h"
#include "resources/afile_wrapper.h"
#include "resources/loading/single_thread_worker.h"

namespace resources {

using namespace engine;

/// The bytes of a whole file; null when it can't be read. They are released with the last holder.
using FileStream = std::shared_ptr<AFileMemoryStream>;

/// Reads files out of the packages, on the calling thread or on one of two reader threads. Map data has the second one
/// to itself, so that it never waits behind bundles.
///
/// While clocks follow the frames, the caller waits for the reader: a load then takes the same frames in every run.
class FileLoader final : public Component
{
public:
    using Callback = std::function<void(FileStream)>;

    static void Describe(ClassRecord<FileLoader>&) {}

    /// Made on first use, with its threads, on an object that survives scene loads. Main thread only.
    static FileLoader& Instance();

    /// Any thread. A failure is logged.
    static FileStream LoadFileRaw(const std::string& filePath);
    /// The same, timed while the log is on.
    static FileStream LoadFile(const std::string& filePath);

    /// `onFinish` is called on the reader thread.
    static void AsyncLoadFile(std::string filePath, Callback onFinish);
    static void AsyncLoadFileForMap(std::string filePath, Callback onFinish);
    static void SetThreadPriority(ThreadPriority priority) { Instance().m_worker.SetThreadPriority(priority); }
    static void SetThreadPriorityForMap(ThreadPriority priority)
    {
        Instance().m_workerForMap.SetThreadPriority(priority);
    }

    /// Switching on empties the log. While it is on, reads of all threads take turns.
    static void EnableLog(bool enabled);
    static std::string GetLog();

private:
    void Destroyed() override;
    void Quitting() override;

    inline static Handle<FileLoader> m_instance;

    SingleThreadWorker m_worker;
    SingleThreadWorker m_workerForMap;
};

}   // namespace resources
