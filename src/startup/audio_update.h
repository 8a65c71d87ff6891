#pragma once

#include "patch/string_table.h"
#include "startup/screens/update_panels.h"

namespace startup {

/// The last step of the update. Sound banks are plain files in the asset folder; the server's "audio/index.idx" and the
/// local "index.idx" (bank_index.h) tell which have changed. The local index first loses these banks and is replaced last,
/// so a client that was killed compares them afresh. A bank takes the old one's place once it is whole; a file of another
/// size than the index says is a failed download.
/// Main thread only.
class AudioUpdate
{
public:
    /// Without a readable local index, or without room for the banks, it logs an error and ends. It also ends when the
    /// player doesn't want to download over a mobile network. One who doesn't want to try a failed download again quits
    /// the client.
    static Job UpdateCoroutine(Handle<UIPanelUpdate> panel, bool bSkipResourceUpdate);

    /// Stops the download and waits for its thread. The job must not go on after that.
    static void Release();

private:
    struct DownloadTask
    {
        std::string Url;
        std::string ArrivalPath;   // until it is whole
        std::string LocalPath;
        std::int64_t Size = 0;   // bytes, as the server's index says; 0: any
    };

    enum class DownloadFileResumableOnceRet
    {
        OK = 0,
        Fail = 1,
        Retry = 2   // also: still running
    };

    struct Worker;
    static Worker& GetWorker();

    static Job Download(DownloadTask task, const patch::StringTable& texts, Handle<UIPanelUpdate> panel);
    static Job RetryDownload(const patch::StringTable& texts, bool& result);

    // On the download's thread.
    static DownloadFileResumableOnceRet OnThreadProcess(const DownloadTask& task);
    static DownloadFileResumableOnceRet DownloadFile(const std::string& url, const std::string& localPath);
    static DownloadFileResumableOnceRet DownloadFileResumableOnce(const std::string& url, const std::string& localPath);
};

}   // namespace startup
