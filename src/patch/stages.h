#pragma once

#include "patch/patch_engine.h"
#include "patch/patch_lists.h"
#include "patch/string_table.h"

#include <atomic>
#include <functional>
#include <mutex>

// Private to the patch engine.
namespace patch {

/// What other threads ask while a stage runs.
class EngineStatus
{
public:
    std::atomic<bool> isCanceled = false;
    std::atomic<UpdateStage> stage = UpdateStage::None;
    std::atomic<std::int64_t> totalSize = 0;

    VersionInfo Local() const { return Get(m_local); }
    VersionInfo Server() const { return Get(m_server); }
    void SetLocal(VersionInfo version) { Set(m_local, version); }
    void SetServer(VersionInfo version) { Set(m_server, version); }
    /// From the version file of the folder.
    VersionInfo LoadLocal(const std::string& folder);

private:
    VersionInfo Get(const VersionInfo& version) const
    {
        const std::lock_guard lock(m_mutex);
        return version;
    }
    void Set(VersionInfo& version, VersionInfo value)
    {
        const std::lock_guard lock(m_mutex);
        version = value;
    }

    mutable std::mutex m_mutex;
    VersionInfo m_local = VersionInfo::MakeInvalid();
    VersionInfo m_server = VersionInfo::MakeInvalid();
};

/// The work of one stage. Failures throw; a cancel throws Canceled.
class Stages
{
public:
    struct Canceled
    {};

    Stages(const PatcherConfig& config, const PatcherCallbacks& client, EngineStatus& status);

    ErrorCode InitResource();
    ErrorCode AutoUpdate();
    ErrorCode LocalUpdate(const std::string& packPath, bool isExpansionPack, double from, double to);
    ErrorCode FullCheck();

private:
    using Progress = std::function<void(double)>;
    struct Transfer;

    void Begin(UpdateStage stage, const char* statusText);
    void ThrowIfCanceled() const;
    /// Reports 0 to 1 as the current progress, and as this share of the total one.
    Progress ProgressBetween(double from, double to) const;

    void Reset();
    PatchIndex FetchIndex();
    void AskToTryAgain(const Transfer& transfer, const std::string& url) const;
    bool MayDownload();
    std::string ArchiveName(const PatchIndex::Archive& archive) const;
    void DeleteDownloadsBut(const std::vector<PatchIndex::Archive>& way);
    void Download(const PatchIndex::Archive& archive, const std::string& path, const Progress& progress);
    /// `versionAfter` checks the archive's list and returns the version that the folder has with it.
    void Install(const std::string& archivePath, const std::function<VersionInfo(const FileList&)>& versionAfter,
                 const Progress& progress);
    void DeleteCachedBundles(const std::vector<std::string>& paths) const;

    const PatcherConfig& m_config;
    const PatcherCallbacks& m_client;
    EngineStatus& m_status;
    const std::string m_downloadFolder;
    StringTable m_texts;
};

}   // namespace patch
