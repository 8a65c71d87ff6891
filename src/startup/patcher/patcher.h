#pragma once

#include "foundation/main_thread_task.h"
#include "patch/patch_engine.h"
#include "startup/patcher/stage_thread.h"
#include "startup/patcher/status_board.h"

namespace startup {

using patch::PatcherConfig;
using patch::VersionInfo;

/// The client's one door to the patch engine: runs its stages on a thread and answers its callbacks. For the main
/// thread, which polls:
///
///     patcher.startAutoUpdate(handler);
///     while (patcher.isBusy())
///         co_await NextFrame();
///     if (patcher.getErrorCode() == ErrorCode::Fail)
///         Log::Error(patcher.getErrorText());
class Patcher
{
public:
    using ErrorCode = patch::ErrorCode;

    static Patcher& instance();

    /// While no stage runs. `resBaseRelativePath` is the folder of the shipped resources in the read-only assets.
    void setup(const PatcherConfig& config, std::string resBaseRelativePath);
    /// Cancels the stage, waits for its thread and forgets the configuration.
    void Release();
    /// Asks the running stage to end with Cancel. Always true.
    bool cancel();

    // The stages; patch/patch_engine.h tells what they do. False while another one runs.
    bool startInitResource(ExceptionHandler handler);
    bool startAutoUpdate(ExceptionHandler handler);
    bool startFullcheck(ExceptionHandler handler);
    bool startLocalUpdate(const std::string& localPackPath, ExceptionHandler handler);
    /// Installs every downloaded expansion pack. One that fails is told to the player and skipped.
    bool startExpansionPackUpdate(ExceptionHandler handler);

    bool isBusy() const { return m_stage.IsBusy(); }
    /// Of the last stage; OK while one runs, and after one has thrown.
    ErrorCode getErrorCode() const { return m_stage.Result(); }
    /// Whether a stage was ever started.
    bool isSubThreadMode() const { return m_isSubThreadMode; }

    double getTotalProgress() const { return m_board.Get(&WorkStatus::totalProgress); }
    double getCurrentProgress() const { return m_board.Get(&WorkStatus::currentProgress); }
    std::string getStatusText() const { return m_board.Get(&WorkStatus::statusText); }
    std::string getErrorText() const { return m_board.Get(&WorkStatus::errorText); }
    patch::UpdateStage getUpdateStage() const { return patch::Patcher_getUpdateStage(); }
    std::int64_t getUpdateTotalSize() const { return patch::Patcher_getUpdateTotalSize(); }
    VersionInfo getLocalVersion() const { return patch::Patcher_getLocalVersion(); }
    VersionInfo loadLocalVersion() const { return patch::Patcher_loadLocalVersion(); }
    VersionInfo getServerVersion() const { return patch::Patcher_getServerVersion(); }
    std::string loadPreviewPackMd5() const { return patch::Patcher_loadPreviewPackMd5(); }
    std::string getServerPreviewPackMd5() const { return patch::Patcher_getServerPreviewPackMd5(); }

    /// Ends after a frame and installs nothing: packs are installed by their stage, before the game.
    static engine::Job installExpansionPackInGame(std::string packId);

    // The engine's callbacks, called on the stage thread. None throws.

    static void setTotalProgress(double totalProgress);
    static void setCurrentProgress(double currentProgress);
    static void setStatusText(const std::string& statusText);
    static void setErrorText(const std::string& errorText);
    /// The files directly in `dir`; none when it is missing.
    static void forEachFile(const std::string& dir, void* userdata, patch::FileVisitor pfunc);
    static void deleteDirectory(const std::string& dir);
    /// `timeout` is in milliseconds. A download that the engine stops returns false and reports no error.
    static bool downloadFile(const std::string& url, const std::string& localPath, int timeout, void* callbackParam,
                             patch::DownloadFileCallback callback);
    /// A complete file is accepted unseen: checking `md5` is the engine's. Network errors are tried again while the
    /// application has just come back from a pause.
    static bool downloadFileResumable(const std::string& url, const std::string& localPath, const std::string& md5,
                                      void* callbackParam, patch::DownloadFileCallback callback);
    /// Always true: the engine asks the disk itself.
    static bool checkDiskFreeSpace(const std::string& path, std::uint64_t size);
    /// Waits for the button. None after Release, and without waiting before the first stage or on the main thread.
    static patch::MessageBoxResult popMessageBox(const std::string& message, patch::MessageBoxType type);
    static bool needConfirmWirelessDownloading(bool& canDownload);
    static void setConfirmWirelessDownloadingResult(bool canDownload);
    static bool clearInstalledExpansionPack();
    static bool copyResBaseFiles();

private:
    using Flag = foundation::MainThreadTask::Flag;

    enum class DownloadFileResumableOnceRet
    {
        OK,
        Fail,
        Retry
    };

    Patcher();
    bool startThread(std::function<ErrorCode()> body, ExceptionHandler handler);
    ErrorCode expansionPackUpdateProc();
    static DownloadFileResumableOnceRet downloadFileResumableOnce(const std::string& url, const std::string& localPath,
                                                                  void* callbackParam,
                                                                  const patch::DownloadFileCallback& callback);

    std::unique_ptr<Flag> m_quitFlag = std::make_unique<Flag>();   // ends every wait for the main thread
    PatcherConfig m_config;
    std::string m_resBaseRelativePath;
    std::atomic<bool> m_isSubThreadMode = false;
    StageThread<ErrorCode> m_stage{ErrorCode::OK, ErrorCode::OK};
    StatusBoard m_board;
};

}   // namespace startup
