#pragma once

#include "resources/download/shared_event.h"

#include <atomic>
#include <string>
#include <thread>
#include <vector>

namespace resources {

class DownloadData;

struct DownloadEventArgs
{
    DownloadEventArgs(std::int64_t total, std::int64_t current)
        : TotalFileSize(total), CurrentFileSize(current),
          PercentDone(total == 0 ? 0
                                 : static_cast<int>(static_cast<double>(current) * 100 / static_cast<double>(total)))
    {}
    explicit DownloadEventArgs(std::string state) : DownloadState(std::move(state)) {}
    DownloadEventArgs(int percent, std::string state) : PercentDone(percent), DownloadState(std::move(state)) {}

    std::int64_t TotalFileSize = 0;     // bytes
    std::int64_t CurrentFileSize = 0;   // bytes, with those of earlier attempts
    int PercentDone = 0;
    std::string DownloadState;
};

/// Downloads a URL into a file, and goes on where an earlier attempt has stopped if the server still tells the same
/// size and date; over FTP it begins afresh. Until the file is complete, a fingerprint lies beside it: its path with
/// ".fp".
///
/// One download at a time; its events are called on its thread. Failures throw, and leave on the disk what has come:
///  - engine::WebError for the network and for an HTTP error status,
///  - std::invalid_argument for a URL that is none, or that fails over FTP after its size was told,
///  - std::system_error for the disk.
class FileDownloader
{
public:
    /// Cancels an AsyncDownload and waits for it.
    ~FileDownloader();

    int Timeout = 100;   // ms until an answer's headers are there; 0 for the web layer's own
    std::string Proxy;   // "" for the system's
    /// Optional; true acts like Cancel. Asked after each read, and ten times a second while the server is silent.
    std::function<bool()> ShouldStop;

    /// After each read, if the server tells the size; and at the end, with the final size twice.
    SharedEvent<const DownloadEventArgs&> ProgressChanged;
    /// After each read, if the server tells no size: the bytes so far.
    SharedEvent<std::int64_t> ReceivedWithoutSize;
    SharedEvent<> DownloadComplete;

    /// On the calling thread. Returns after Cancel too, without DownloadComplete.
    void Download(const std::string& url, const std::string& destFileName);
    /// The first of the URLs that doesn't fail; else throws the last one's error.
    void Download(const std::vector<std::string>& urlList, const std::string& destFileName);

    /// The same on a thread of its own, after the one before has ended. A failure is logged.
    void AsyncDownload(const std::string& url, const std::string& destFileName);
    void AsyncDownload(const std::vector<std::string>& urlList, const std::string& destFileName = {});

    /// Any thread. What has come stays for the next attempt.
    void Cancel() { m_canceled = true; }

    static std::string MakeFingerPrintFilePath(const std::string& path) { return path + ".fp"; }
    /// Whether a download of this file has begun and not finished.
    static bool IsFileInProgress(const std::string& path);

private:
    bool IsCanceled();
    void DownloadAny(const std::vector<std::string>& urlList, const std::string& destFileName);
    void DownloadOne(const std::string& url, const std::string& destFileName);
    /// Returns the file's size, or -1 when cancelled. Leaves in `waiting` what isn't stored yet.
    std::int64_t Receive(DownloadData& data, std::string& waiting);

    std::atomic<bool> m_canceled = false;
    std::thread m_thread;
};

}   // namespace resources
