#pragma once

#include "resources/download/shared_event.h"

#include <deque>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace resources {

enum class DownloadTaskStatus
{
    Paused = 0,
    Waiting = 1,
    Downloading = 2,
    Finished = 3,
    Failed = 4
};

inline bool CanPause(DownloadTaskStatus status)
{
    return status == DownloadTaskStatus::Waiting || status == DownloadTaskStatus::Downloading;
}
inline bool CanStart(DownloadTaskStatus status)
{
    return status == DownloadTaskStatus::Paused || status == DownloadTaskStatus::Failed;
}
inline bool HasError(DownloadTaskStatus status)
{
    return status == DownloadTaskStatus::Failed;
}

enum class DownloadTaskErrorCode
{
    Success = 0,
    NetworkError = 1,   // also for a URL that is none
    IOError = 2,
    Md5Dismatch = 3
};

struct DownloadTaskInfo
{
    std::string md5;   // the task's key and the file's name
    std::string url;
    std::string localPath;
    DownloadTaskStatus status = DownloadTaskStatus::Paused;
    std::int64_t totalSize = 0;      // bytes
    std::int64_t finishedSize = 0;   // bytes
};

struct DownloadTaskErrorInfo
{
    DownloadTaskErrorCode errorCode = DownloadTaskErrorCode::Success;
    int innerErrorCode = 0;   // the engine::WebFailure of a network error
    std::string errorMessage;
};

/// Downloads files into one folder, one at a time, and checks each against its MD5. Its thread exists while there is
/// work. Any thread may call it.
class DownloadManager
{
public:
    explicit DownloadManager(std::string rootDir) : m_rootDir(std::move(rootDir)) {}
    /// Stops the download and waits for its thread.
    ~DownloadManager();

    /// Adds a paused task, or returns the one that has this MD5.
    /// Throws std::invalid_argument when `md5` is no file name.
    DownloadTaskInfo AddTask(const std::string& md5, const std::string& url);
    /// Queues a paused or failed task; false for any other.
    bool StartTask(const std::string& md5);
    /// Stops a waiting or running task, without an event; false for any other. What has come stays on the disk.
    bool PauseTask(const std::string& md5);
    /// The same, and forgets the task, whatever its status.
    bool RemoveTask(const std::string& md5);
    /// Removes all tasks.
    void Dispose();

    std::optional<DownloadTaskInfo> FindTask(const std::string& md5) const;
    /// None unless the task has failed.
    std::optional<DownloadTaskErrorInfo> GetTaskErrorInfo(const std::string& md5) const;
    std::vector<DownloadTaskInfo> Tasks() const;

    /// A task has finished or failed. Called on the manager's thread, at times under its lock, which is re-entrant.
    SharedEvent<const DownloadTaskInfo&> TaskEndEvent;

    /// In lower case; "" and 0 when the file can't be read.
    static std::string CalcFileMd5AndSize(const std::string& filePath, std::int64_t& fileSize);
    static std::string CalcFileMd5(const std::string& filePath);

private:
    struct Task
    {
        DownloadTaskInfo info;   // its texts never change
        DownloadTaskErrorInfo error;
    };

    std::shared_ptr<Task> Find(const std::string& md5) const;
    void UpdateActiveTask();
    void StartWorker();
    void WorkProc();
    bool WorkOnce();
    /// False when it was stopped.
    bool Download(Task& task);
    /// Finishes the task when its file has the right MD5, else deletes the file.
    bool Verify(const std::shared_ptr<Task>& task, bool raiseEvent);
    void Fail(Task& task, DownloadTaskErrorInfo error);

    const std::string m_rootDir;
    mutable std::recursive_mutex m_lock;   // guards all below, and the tasks
    std::map<std::string, std::shared_ptr<Task>> m_taskMap;
    std::deque<std::shared_ptr<Task>> m_taskQueue;
    std::thread m_worker;
    bool m_isWorking = false;
};

}   // namespace resources
