#pragma once

#include "foundation/main_thread_task.h"
#include "patch/string_table.h"
#include "startup/patcher/stage_thread.h"
#include "startup/patcher/status_board.h"

namespace startup {

struct LauncherConfig
{
    std::string resourcePath;         // the writable asset folder
    patch::StringTable stringTable;   // translates the status texts
    int targetVersion = 0;            // of the new program; names the package file
    std::string packAddress;          // URL of the installer package
    std::string packMd5;
    std::string tempDir;   // where it is downloaded to
};

/// Downloads the installer of a newer program on a thread, checks its MD5 and starts it. For the main thread, which
/// polls getErrorCode.
class Launcher
{
public:
    enum class ErrorCode : std::int32_t
    {
        NoSpace = 0,
        Downloading = 1,   // the others are final
        DownloadFailed = 2,
        Installing = 3
    };

    static Launcher& instance();

    /// For the jobs that start from now on.
    void init(LauncherConfig config) { m_config = std::move(config); }
    void Dispose() { m_config = {}; }
    /// Stops the job and waits for its thread.
    void Release();

    /// False while a job runs. A download that was cut short goes on.
    bool startInstall(ExceptionHandler handler);
    bool isBusy() const { return m_job.IsBusy(); }
    ErrorCode getErrorCode() const { return m_job.Result(); }

    std::string getStatusText() const { return m_board.Get(&WorkStatus::statusText); }
    std::string getErrorText() const { return m_board.Get(&WorkStatus::errorText); }
    double getTotalProgress() const { return m_board.Get(&WorkStatus::totalProgress); }
    double getCurrentProgress() const { return m_board.Get(&WorkStatus::currentProgress); }
    std::int64_t getUpdateTotalSize() const { return m_board.Get(&WorkStatus::totalSize); }

    /// Deletes the files and the empty folders in `tempDir`, or for "" in the configured one.
    void ClearTempDir(const std::string& tempDir) const { clearTempDir_internal({}, tempDir); }
    /// The same, but the package of this version and its fingerprint stay.
    void ClearTempDir(int targetVersion, const std::string& tempDir) const;

    /// "installer_42.apk" on Android.
    static std::string makeLocalPackFileName(int targetVersion);

private:
    using Flag = foundation::MainThreadTask::Flag;

    enum class DownloadFileResumableRet
    {
        SUCCESS = 0,
        FAILED = 1,
        NOSPACE = 2
    };
    /// Total and finished bytes; false stops the download.
    using ProgressCallback = std::function<bool(std::int64_t, std::int64_t)>;

    ErrorCode install(const LauncherConfig& config);
    DownloadFileResumableRet downloadFileResumable(const std::string& url, const std::string& localDir,
                                                   const std::string& localPath,
                                                   const ProgressCallback& progressCallback) const;
    /// Deletes a file that doesn't pass.
    static bool VerifyFileMd5(const std::string& filePath, const std::string& md5);
    static ErrorCode LaunchInstallerFile(const std::string& localPackPath);
    static void LauchApk(const std::string& localPackPath);
    /// Files whose path contains `spared` stay, unless that is empty.
    void clearTempDir_internal(const std::string& spared, const std::string& tempDir) const;

    LauncherConfig m_config;
    std::unique_ptr<Flag> m_quitFlag = std::make_unique<Flag>();
    StageThread<ErrorCode> m_job{ErrorCode::Downloading, ErrorCode::DownloadFailed};
    StatusBoard m_board;
};

}   // namespace startup
