/*
 * Answers the patch engine's callbacks on the stage thread: progress and texts go to the shared
 * board, files are listed, deleted and downloaded, and questions are passed to the main thread.
 * Both download methods turn exceptions into the engine's error calls, since the engine expects a
 * return value and no throw. A successful download is reported as start, then done, with progress
 * between them when data is transferred. Whatever waits for the main thread also watches
 * m_quitFlag, because Release blocks that thread until the stage has ended.
 */
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/web/web_stream.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "resources/download/file_downloader.h"
#include "startup/game_update_manager.h"
#include "startup/patcher/download_errors.h"
#include "startup/patcher/expansion_pack_manager.h"
#include "startup/patcher/patcher.h"
#include "startup/screens/update_message_box.h"

#include <system_error>

namespace startup {

using engine::Log;
using engine::WebError;
using foundation::MainThreadTask;
using patch::DownloadFileCallback;

namespace {

/// False when the engine has stopped it. The index comes this way, which vouches for all archives.
bool FetchWholeFile(const std::string& url, const std::string& localPath, int timeout, void* param,
                    const DownloadFileCallback& callback)
{
    engine::WebStream answer(url, {.timeout = timeout, .staysSecure = true, .isCanceled = patch::Patcher_isCanceled});
    // Empties the file first, because the pieces below are appended and would otherwise follow old
    // content.
    engine::File::Write(localPath, "");
    Patcher_downloadFile_callOnFileStart(callback, param, answer.Length());
    std::vector<char> piece(256 * 1024);
    std::int64_t size = 0;
    while (const std::size_t count = answer.Read(piece.data(), piece.size())) {
        engine::File::Append(localPath, {piece.data(), count});
        // The size passed on already includes this piece: after pieces of 100 and 50 bytes the
        // engine hears 100, then 150. If it refuses, the partial file stays on disk and no end is
        // reported.
        if (!Patcher_downloadFile_callOnProgressChange(callback, param, size += static_cast<std::int64_t>(count)))
            return false;
    }
    Patcher_downloadFile_callOnFileDone(callback, param);
    return true;
}

/// The waiting thread may give up and leave while the box is open, so the job owns what it writes.
engine::Job PopForThread(std::string message, MessageBoxType type,
                         std::shared_ptr<std::atomic<MessageBoxResult>> answer)
{
    // The box writes into this job's own variable; the shared answer is stored after the box has
    // closed, and reads None until then.
    auto result = MessageBoxResult::None;
    co_await UpdateMessageBox::Pop(std::move(message), type, &result);
    *answer = result;
}

}   // namespace

void Patcher::setTotalProgress(double totalProgress)
{
    instance().m_board.Set(&WorkStatus::totalProgress, totalProgress);
}

void Patcher::setCurrentProgress(double currentProgress)
{
    instance().m_board.Set(&WorkStatus::currentProgress, currentProgress);
}

void Patcher::setStatusText(const std::string& statusText)
{
    instance().m_board.Set(&WorkStatus::statusText, statusText);
}

void Patcher::setErrorText(const std::string& errorText)
{
    instance().m_board.Set(&WorkStatus::errorText, errorText);
}

void Patcher::forEachFile(const std::string& dir, void* userdata, patch::FileVisitor pfunc)
{
    // A folder that can't be listed counts as empty, so a missing one needs no check beforehand.
    try {
        for (const std::string& path : engine::Folder::Files(dir))
            patch::Patcher_forEachFile_callCallback(pfunc, userdata, path);
    } catch (const std::system_error&) {}
}

void Patcher::deleteDirectory(const std::string& dir)
{
    // The engine is not told of a failed deletion; files may be left behind.
    try {
        engine::Folder::Delete(dir);
    } catch (const std::system_error&) {}
}

// Sorts failures by exception type: network errors go out with their kind and status, system
// errors as ERR_CREATE_FILE, the rest as ERR_UNKNOWN. The general handler has to stay last, or it
// would catch the others' exceptions too.
bool Patcher::downloadFile(const std::string& url, const std::string& localPath, int timeout, void* callbackParam,
                           DownloadFileCallback callback)
{
    Log::Message("downloadfile url:" + url + "   path:" + localPath);
    try {
        return FetchWholeFile(url, localPath, timeout, callbackParam, callback);
    } catch (const WebError& error) {
        // The engine asked for this stop, so it is neither logged nor reported as an error.
        if (error.failure == engine::WebFailure::Canceled)
            return false;
        Log::Warning(DownloadErrorText("WebException", url, error));
        Patcher_downloadFile_callOnNetError(callback, callbackParam, static_cast<int>(error.failure), error.status);
    } catch (const std::system_error& error) {
        Log::Warning(DownloadErrorText("InvalidOperationException", url, error));
        Patcher_downloadFile_callOnRetError(callback, callbackParam, DownloadFileCallback::ERR_CREATE_FILE);
    } catch (const std::exception& error) {
        Log::Warning(DownloadErrorText("Exception", url, error));
        Patcher_downloadFile_callOnRetError(callback, callbackParam, DownloadFileCallback::ERR_UNKNOWN);
    }
    return false;
}

bool Patcher::downloadFileResumable(const std::string& url, const std::string& localPath, const std::string& /*md5*/,
                                    void* callbackParam, DownloadFileCallback callback)
{
    // The pause stands in the loop's step, so it comes before a repeat and never before the first
    // try.
    for (;; std::this_thread::sleep_for(std::chrono::milliseconds(100))) {
        const DownloadFileResumableOnceRet result = downloadFileResumableOnce(url, localPath, callbackParam, callback);
        // A main thread that waits in Release looks paused for ever.
        if (result != DownloadFileResumableOnceRet::Retry || instance().m_quitFlag->IsSet())
            return result == DownloadFileResumableOnceRet::OK;
    }
}

// Makes one try. Retry is returned before any error is reported, so the engine doesn't hear of a
// failure that the next try may mend; Fail and OK are final for the caller's loop.
Patcher::DownloadFileResumableOnceRet Patcher::downloadFileResumableOnce(const std::string& url,
                                                                         const std::string& localPath,
                                                                         void* callbackParam,
                                                                         const DownloadFileCallback& callback)
{
    // Both flags belong to a single try, so a repeated one reports the file's start again.
    bool isStarted = false;
    bool isComplete = false;
    resources::FileDownloader downloader;
    downloader.Timeout = 30'000;
    downloader.ShouldStop = patch::Patcher_isCanceled;
    // Both progress events end up here. The first call also reports the start, because the total
    // is not known earlier; -1 stands for an unknown total.
    const auto report = [&](std::int64_t total, std::int64_t current) {
        if (!std::exchange(isStarted, true))
            Patcher_downloadFile_callOnFileStart(callback, callbackParam, total);
        if (!Patcher_downloadFile_callOnProgressChange(callback, callbackParam, current))
            downloader.Cancel();
    };
    downloader.ProgressChanged.Add(
        [&](const resources::DownloadEventArgs& now) { report(now.TotalFileSize, now.CurrentFileSize); });
    // The engine knows the size from its index, and stops an answer that has no end.
    downloader.ReceivedWithoutSize.Add([&](std::int64_t current) { report(-1, current); });
    // Success is taken from this event alone: if Download returns without it, the try counts as
    // failed.
    downloader.DownloadComplete.Add([&] { isComplete = true; });

    try {
        // A finished file is not fetched again, but the engine still gets its start, with the size
        // on disk, and its end. A file still marked as in progress goes to the downloader.
        if (engine::File::Exists(localPath) && !resources::FileDownloader::IsFileInProgress(localPath)) {
            Patcher_downloadFile_callOnFileStart(callback, callbackParam, engine::File::Size(localPath));
            isComplete = true;
        } else {
            downloader.Download(url, localPath);
        }
    } catch (const WebError& error) {
        Log::Error(DownloadErrorText("WebException", url, error));
        // A pause can break a connection that was sound, so an error right after it says little
        // about the server.
        if (GameUpdateManager::IsProcessJustResumed()) {
            Log::Message("downloadFileResumable retry because IsProcessJustResumed");
            return DownloadFileResumableOnceRet::Retry;
        }
        Patcher_downloadFile_callOnNetError(callback, callbackParam, static_cast<int>(error.failure), error.status);
    } catch (const std::exception& error) {
        // Here access denied and invalid arguments count as file faults, not each
        // std::system_error as in downloadFile.
        const bool isFileFault = IsAccessDenied(error) || dynamic_cast<const std::invalid_argument*>(&error);
        Log::Error(DownloadErrorText(LocalErrorKind(error), url, error));
        Patcher_downloadFile_callOnRetError(callback, callbackParam,
                                            isFileFault ? DownloadFileCallback::ERR_CREATE_FILE
                                                        : DownloadFileCallback::ERR_UNKNOWN);
    }
    if (!isComplete)
        return DownloadFileResumableOnceRet::Fail;
    Patcher_downloadFile_callOnFileDone(callback, callbackParam);
    return DownloadFileResumableOnceRet::OK;
}

bool Patcher::checkDiskFreeSpace(const std::string& /*path*/, std::uint64_t /*size*/)
{
    return true;
}

MessageBoxResult Patcher::popMessageBox(const std::string& message, MessageBoxType type)
{
    // The main thread must not wait for a box that it has to run itself, so the box is opened and
    // None returned at once.
    if (!instance().isSubThreadMode() || MainThreadTask::IsMainThread()) {
        engine::RunLogged([&] { UpdateMessageBox::Show(message, type); });
        return MessageBoxResult::None;
    }
    // Starts as None, which is what the engine gets when Release ends the wait before the player
    // has answered.
    const auto answer = std::make_shared<std::atomic<MessageBoxResult>>(MessageBoxResult::None);
    MainThreadTask::RunUntilFinish(PopForThread(message, type, answer), instance().m_quitFlag.get());
    return *answer;
}

bool Patcher::needConfirmWirelessDownloading(bool& canDownload)
{
    return GameUpdateManager::Instance().NeedConfirmWirelessDownloading(canDownload);
}

void Patcher::setConfirmWirelessDownloadingResult(bool canDownload)
{
    GameUpdateManager::Instance().SetConfirmWirelessDownloadingResult(canDownload);
}

bool Patcher::clearInstalledExpansionPack()
{
    // Stays false unless the call runs to its end, so an exception is not mistaken for success.
    bool isSaved = false;
    engine::RunLogged([&] { isSaved = ExpansionPackManager::Instance().ClearInstalledExpansionPack(); });
    return isSaved;
}

bool Patcher::copyResBaseFiles()
{
    Log::Message("start to copyResBaseFiles");
    // The stage thread reads the configuration without a lock. This holds because setup runs with
    // no stage, and Release clears it only after the join.
    const Patcher& self = instance();
    return foundation::StreamingAssetHelper::CopyAssetDirectoryInThread(
        self.m_resBaseRelativePath, self.m_config.resBasePath, GameUpdateManager::GetString("installing game data"),
        self.m_quitFlag.get());
}

}   // namespace startup
