#include "startup/patcher/launcher.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "engine/web/web_error.h"
#include "foundation/platform/ec_platform_info.h"
#include "resources/download/download_manager.h"
#include "resources/download/file_downloader.h"
#include "startup/sdk/publisher_sdk.h"

#include <filesystem>

namespace startup {

using engine::Device;
using engine::Log;
using engine::PlatformKind;
using foundation::MainThreadTask;

namespace {

void DeleteQuietly(const std::string& path)
{
    std::error_code ignored;
    std::filesystem::remove(path, ignored);
}

}   // namespace

Launcher& Launcher::instance()
{
    static Launcher& launcher = *new Launcher;
    return launcher;
}

void Launcher::Release()
{
    m_quitFlag->Set();
    m_job.Join();
    m_quitFlag = std::make_unique<Flag>();
}

std::string Launcher::makeLocalPackFileName(int targetVersion)
{
    const std::string name = "installer_" + std::to_string(targetVersion);
    if (Device::platform == PlatformKind::Windows)
        return name + ".exe";
    return Device::platform == PlatformKind::Android ? name + ".apk" : name;
}

bool Launcher::startInstall(ExceptionHandler handler)
{
    Log::Warning("createThread Lauchers");
    return m_job.Start([this, config = m_config] { return install(config); }, std::move(handler));
}

Launcher::ErrorCode Launcher::install(const LauncherConfig& config)
{
    const std::string path = config.tempDir + "/" + makeLocalPackFileName(config.targetVersion);
    m_board.Set(&WorkStatus::statusText, config.stringTable["downloading installer"]);
    engine::Folder::Create(config.tempDir);

    Log::Message("begin download installer: " + config.packAddress + ", to: " + path);
    const DownloadFileResumableRet result =
        downloadFileResumable(config.packAddress, config.tempDir, path, [this](std::int64_t total, std::int64_t done) {
            m_board.Set(&WorkStatus::totalSize, total);
            m_board.Set(&WorkStatus::totalProgress,
                        total > 0 ? static_cast<double>(done) / static_cast<double>(total) : 0);
            return true;
        });
    if (result == DownloadFileResumableRet::NOSPACE)
        return ErrorCode::NoSpace;
    if (result == DownloadFileResumableRet::FAILED) {
        m_board.Set(&WorkStatus::statusText, config.stringTable["download error"]);
        return ErrorCode::DownloadFailed;
    }

    m_board.Set(&WorkStatus::statusText, config.stringTable["verifying installer"]);
    if (!VerifyFileMd5(path, config.packMd5))
        return ErrorCode::DownloadFailed;
    m_board.Set(&WorkStatus::totalProgress, 1);
    Log::Message("start LaunchInstallerFile: " + path);
    return LaunchInstallerFile(path);
}

Launcher::DownloadFileResumableRet Launcher::downloadFileResumable(const std::string& url, const std::string& localDir,
                                                                   const std::string& localPath,
                                                                   const ProgressCallback& progressCallback) const
{
    auto result = DownloadFileResumableRet::FAILED;
    bool isFirstReport = true;
    resources::FileDownloader downloader;
    downloader.Timeout = 10'000;
    downloader.ShouldStop = [this] { return m_quitFlag->IsSet(); };
    downloader.DownloadComplete.Add([&] { result = DownloadFileResumableRet::SUCCESS; });
    downloader.ProgressChanged.Add([&](const resources::DownloadEventArgs& progress) {
        if (!progressCallback(progress.TotalFileSize, progress.CurrentFileSize))
            downloader.Cancel();
        const auto missing = static_cast<std::uint64_t>(progress.TotalFileSize - progress.CurrentFileSize);
        if (std::exchange(isFirstReport, false) && !foundation::ECPlatformInfo::checkDiskFreeSpace(localDir, missing)) {
            Log::Warning("downloadFileResumable checkDiskFreeSpace no space");
            result = DownloadFileResumableRet::NOSPACE;
            downloader.Cancel();
        }
    });

    Log::Message("Start to download program pack " + url + " to " + localPath);
    try {
        downloader.Download(url, localPath);
    } catch (const std::exception& error) {
        if (dynamic_cast<const engine::WebError*>(&error))
            Log::Message("Download failed");
        Log::Exception(error);
    }
    return result;
}

bool Launcher::VerifyFileMd5(const std::string& filePath, const std::string& md5)
{
    if (!md5.empty() && resources::DownloadManager::CalcFileMd5(filePath) == engine::LowerCase(md5))
        return true;
    DeleteQuietly(filePath);
    return false;
}

Launcher::ErrorCode Launcher::LaunchInstallerFile(const std::string& localPackPath)
{
    if (Device::platform == PlatformKind::Android) {
        LauchApk(localPackPath);
    } else if (Device::platform == PlatformKind::Windows) {
        engine::RunLogged([&] {
            namespace fs = std::filesystem;
            fs::permissions(localPackPath, fs::perms::owner_exec, fs::perm_options::add);
            engine::StartProgram({localPackPath, "/SILENT", "/DIR=\".\""});
        });
    }
    return ErrorCode::Installing;
}

void Launcher::LauchApk(const std::string& localPackPath)
{
    Log::Message("LauchApk " + localPackPath);
    MainThreadTask::RunAsync([localPackPath] { ZVSDKPlatform::InstallApk(localPackPath); });
}

void Launcher::ClearTempDir(int targetVersion, const std::string& tempDir) const
{
    const std::string name = makeLocalPackFileName(targetVersion);
    Log::Message("clearTempDirExceptForPackFile: " + name);
    clearTempDir_internal(name, tempDir);
}

void Launcher::clearTempDir_internal(const std::string& spared, const std::string& tempDir) const
{
    const std::string& folder = tempDir.empty() ? m_config.tempDir : tempDir;
    try {
        for (const std::string& file : engine::Folder::Files(folder)) {
            if (spared.empty() || file.find(spared) == std::string::npos)
                DeleteQuietly(file);
        }
        for (const std::string& subfolder : engine::Folder::Folders(folder))
            std::filesystem::remove(subfolder);
    } catch (const std::system_error&) {   // no such folder, or a subfolder that isn't empty
    }
}

}   // namespace startup
