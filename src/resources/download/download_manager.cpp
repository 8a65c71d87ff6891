/*
 * Keeps download tasks in a map by MD5 and works off a queue of them on one thread. Starting a
 * task queues it and begins the thread if none is working; the thread takes the tasks in order,
 * fetches each file through a FileDownloader, checks its MD5 and reports the outcome. A running
 * download is stopped through its task's status, which the downloader polls. The lock guards map,
 * queue and statuses, but is not held while a file is fetched or hashed.
 */
#include "resources/download/download_manager.h"

#include "engine/core/log.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "engine/files/text.h"
#include "engine/web/web_error.h"
#include "resources/download/file_downloader.h"

#include <algorithm>
#include <system_error>

namespace resources {

DownloadManager::~DownloadManager()
{
    // Pauses a running task and empties the queue, so that the worker comes to its end. It has
    // released the lock on return, which the join needs: the worker must take that lock once more
    // before it can leave.
    Dispose();
    if (m_worker.joinable())
        m_worker.join();
}

// Takes no lock, so the caller has to hold it. The shared pointer keeps a task alive for the
// worker after it was removed from the map.
std::shared_ptr<DownloadManager::Task> DownloadManager::Find(const std::string& md5) const
{
    const auto found = m_taskMap.find(md5);
    return found == m_taskMap.end() ? nullptr : found->second;
}

DownloadTaskInfo DownloadManager::AddTask(const std::string& md5, const std::string& url)
{
    if (!engine::IsSafeName(md5))
        throw std::invalid_argument("download task: an MD5 expected, found \"" + md5 + '"');
    const std::lock_guard lock(m_lock);
    // A new MD5 gets an empty entry here, which is filled at once. For a known one the given URL
    // is ignored.
    std::shared_ptr<Task>& task = m_taskMap[md5];
    if (!task)
        task = std::make_shared<Task>(Task{{md5, url, m_rootDir + "/" + md5}});
    return task->info;
}

bool DownloadManager::StartTask(const std::string& md5)
{
    const std::lock_guard lock(m_lock);
    const std::shared_ptr<Task> task = Find(md5);
    if (!task || !CanStart(task->info.status))
        return false;
    // A task may be failed and still queued: paused and started again while the worker had it, it
    // was queued before that run failed. The search keeps it from being queued twice.
    if (std::ranges::find(m_taskQueue, task) == m_taskQueue.end())
        m_taskQueue.push_back(task);
    task->info.status = DownloadTaskStatus::Waiting;
    UpdateActiveTask();
    return true;
}

bool DownloadManager::PauseTask(const std::string& md5)
{
    const std::lock_guard lock(m_lock);
    const std::shared_ptr<Task> task = Find(md5);
    if (!task || !CanPause(task->info.status))
        return false;
    task->info.status = DownloadTaskStatus::Paused;
    // This matters for a waiting task; a running one has left the queue and stops because its
    // status has changed.
    std::erase(m_taskQueue, task);
    return true;
}

bool DownloadManager::RemoveTask(const std::string& md5)
{
    const std::lock_guard lock(m_lock);
    // The worker holds its own pointer to a running task, so erasing the task from the map alone
    // would not stop it.
    PauseTask(md5);
    std::erase(m_taskQueue, Find(md5));
    return m_taskMap.erase(md5) > 0;
}

void DownloadManager::Dispose()
{
    const std::lock_guard lock(m_lock);
    // Tasks() returns a copy, so the removals don't disturb the loop.
    for (const DownloadTaskInfo& task : Tasks())
        RemoveTask(task.md5);
}

std::optional<DownloadTaskInfo> DownloadManager::FindTask(const std::string& md5) const
{
    const std::lock_guard lock(m_lock);
    const std::shared_ptr<Task> task = Find(md5);
    return task ? std::optional(task->info) : std::nullopt;
}

std::optional<DownloadTaskErrorInfo> DownloadManager::GetTaskErrorInfo(const std::string& md5) const
{
    const std::lock_guard lock(m_lock);
    const std::shared_ptr<Task> task = Find(md5);
    // A restarted task keeps its old error, so the status decides whether it still counts.
    return task && HasError(task->info.status) ? std::optional(task->error) : std::nullopt;
}

std::vector<DownloadTaskInfo> DownloadManager::Tasks() const
{
    const std::lock_guard lock(m_lock);
    std::vector<DownloadTaskInfo> tasks;
    for (const auto& [md5, task] : m_taskMap)
        tasks.push_back(task->info);
    return tasks;
}

void DownloadManager::UpdateActiveTask()
{
    // The worker clears `m_isWorking` under the same hold of the lock in which it finds the queue
    // empty. A task queued before that is seen by it, and one queued later starts a new thread.
    if (!m_isWorking && !m_taskQueue.empty())
        StartWorker();
}

void DownloadManager::StartWorker()
{
    engine::Log::Warning("createThread StartWorker");
    if (m_worker.joinable())
        m_worker.join();   // it has left the lock for good
    // Assigning to a thread that is still joinable would end the process, hence the join. The new
    // thread waits at the lock until the caller releases it, and so can't clear `m_isWorking`
    // before it is set below.
    m_worker = std::thread(&DownloadManager::WorkProc, this);
    m_isWorking = true;
}

void DownloadManager::WorkProc()
{
    while (WorkOnce()) {}
}

// Returns false only for an empty queue; a stopped or failed task must not end the loop.
bool DownloadManager::WorkOnce()
{
    std::unique_lock lock(m_lock);
    if (m_taskQueue.empty())
        return m_isWorking = false;
    const std::shared_ptr<Task> task = m_taskQueue.front();
    m_taskQueue.pop_front();
    // Taking the task and changing its status under one lock leaves no gap for a pause: it comes
    // before and erases the task from the queue, or after and is seen by the download.
    task->info.status = DownloadTaskStatus::Downloading;
    lock.unlock();

    const std::string& path = task->info.localPath;
    try {
        // A file without a fingerprint may be complete, so its MD5 can spare the download. If it
        // is wrong, Verify deletes the file and the download begins afresh.
        if (engine::File::Exists(path) && !FileDownloader::IsFileInProgress(path) && Verify(task, true))
            return true;
        if (!Download(*task))
            return true;
        if (!Verify(task, false))
            Fail(*task, {DownloadTaskErrorCode::Md5Dismatch, task->error.innerErrorCode, task->error.errorMessage});
    } catch (const engine::WebError& error) {
        Fail(*task, {DownloadTaskErrorCode::NetworkError, static_cast<int>(error.failure), error.what()});
    } catch (const std::invalid_argument& error) {
        // Has to come before the general case, of which it is a subclass, or it would be reported
        // as an IOError.
        Fail(*task, {DownloadTaskErrorCode::NetworkError, 0, error.what()});
    } catch (const std::exception& error) {
        Fail(*task, {DownloadTaskErrorCode::IOError, 0, error.what()});
    }

    lock.lock();
    // The copy lets the handlers run without the lock.
    const DownloadTaskInfo info = task->info;
    lock.unlock();
    engine::RunLogged([&] { TaskEndEvent(info); });
    return true;
}

bool DownloadManager::Download(Task& task)
{
    bool isComplete = false;
    FileDownloader downloader;
    downloader.Timeout = 30'000;
    downloader.ShouldStop = [&] {
        const std::lock_guard lock(m_lock);
        return !CanPause(task.info.status);
    };
    downloader.ProgressChanged.Add([&](const DownloadEventArgs& progress) {
        const std::lock_guard lock(m_lock);
        if (!CanPause(task.info.status))
            return;
        task.info.totalSize = progress.TotalFileSize;
        task.info.finishedSize = progress.CurrentFileSize;
    });
    downloader.DownloadComplete.Add([&] { isComplete = true; });
    engine::Folder::Create(m_rootDir);
    downloader.Download(task.info.url, task.info.localPath);
    // Download returns normally after a cancel too, hence the flag. A pause after the last byte
    // still counts as a stop; the file then has no fingerprint, and the next start only checks its
    // MD5.
    return isComplete && !downloader.ShouldStop();
}

bool DownloadManager::Verify(const std::shared_ptr<Task>& task, bool raiseEvent)
{
    std::int64_t size = 0;
    // Hashing reads the whole file, so it is done before the lock is taken.
    if (CalcFileMd5AndSize(task->info.localPath, size) != engine::LowerCase(task->info.md5)) {
        engine::File::Delete(task->info.localPath);
        return false;
    }
    const std::lock_guard lock(m_lock);
    task->info.status = DownloadTaskStatus::Finished;
    task->info.totalSize = task->info.finishedSize = size;
    std::erase(m_taskQueue, task);   // paused and started meanwhile
    if (raiseEvent)
        engine::RunLogged([&] { TaskEndEvent(task->info); });
    return true;
}

void DownloadManager::Fail(Task& task, DownloadTaskErrorInfo error)
{
    const std::lock_guard lock(m_lock);
    task.info.status = DownloadTaskStatus::Failed;
    task.error = std::move(error);
}

std::string DownloadManager::CalcFileMd5AndSize(const std::string& filePath, std::int64_t& fileSize)
{
    try {
        fileSize = engine::File::Size(filePath);
        return engine::Md5OfFile(filePath).LowerCase();
    } catch (const std::system_error&) {
        // The size may have been read before the hashing failed.
        fileSize = 0;
        return {};
    }
}

std::string DownloadManager::CalcFileMd5(const std::string& filePath)
{
    std::int64_t size = 0;
    return CalcFileMd5AndSize(filePath, size);
}

}   // namespace resources
