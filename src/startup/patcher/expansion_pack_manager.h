#pragma once

#include "foundation/platform/platform_config.h"
#include "resources/download/download_manager.h"

namespace startup {

using foundation::ExpansionPackInfo;

enum class ExpansionPackStateType
{
    Missing = -1,   // no pack of the configuration has this id
    None = 0,
    Downloaded = 1,
    Installed = 2
};

struct DownloadEndEventArgs
{
    std::string id;
    bool bSucceeded = false;
};

/// The optional resource packs of the platform configuration: downloads them and records their states, below "expack"
/// in the asset folder. The patcher's stage installs what is downloaded at the next start. Any thread may call it,
/// unless said otherwise.
class ExpansionPackManager : public std::enable_shared_from_this<ExpansionPackManager>
{
public:
    /// The first call belongs to the main thread: it reads the platform configuration.
    static ExpansionPackManager& Instance();
    /// Stops the downloads and destroys the instance, if there is one. No other thread may be using it.
    static void Release();
    /// Does nothing, for whoever wants the instance to exist.
    void Touch() const {}

    /// Without those whose id or MD5 is no file name.
    const std::vector<ExpansionPackInfo>& PackInfoList() const { return m_allInfo; }
    /// Null when there is none.
    const ExpansionPackInfo* FindPackInfo(const std::string& packId) const;
    /// Throws when the record file has an unknown state for it.
    ExpansionPackStateType GetPackStateType(const std::string& packId) const;

    /// False unless the pack's state is None and its download isn't running.
    bool StartDownload(const std::string& packId);
    bool StopDownload(const std::string& packId);
    std::optional<resources::DownloadTaskInfo> GetDownloadingInfo(const std::string& packId) const;
    /// Called on the main thread.
    resources::SharedEvent<const DownloadEndEventArgs&> DownloadEndEvent;

    /// Marks a downloaded pack as being installed, until an installation ends. Main thread.
    void StartInstallPackInGame(const std::string& packId);
    std::optional<std::string> GetInstallingPackid() const;
    /// Records it, and deletes the files of installed and unknown packs.
    void OnInstallSucceeded(const std::string& packId);
    void OnInstallFailed(const std::string& packId) { EndInstallation(packId); }
    /// Deletes a downloaded pack and its record, so that it can be fetched afresh.
    void DiscardDownloadedPack(const std::string& packId);
    /// Installed packs go back to None. Returns whether that was saved.
    bool ClearInstalledExpansionPack();

    std::string GetDownloadTempDir() const { return m_assetsPath + "/expack/temp"; }
    std::string GetDownloadedDir() const { return m_assetsPath + "/expack/pack"; }
    std::string GetRecordFilePath() const { return m_assetsPath + "/expack/record.xml"; }
    std::string MakePackFilePath(const std::string& packId) const { return GetDownloadedDir() + "/" + packId; }
    static void CreateDirectoryForFile(const std::string& filePath);

    /// A failure is logged and returns false; after a failed load there are no records.
    bool LoadRecord();
    bool SaveRecord();

private:
    enum class ExpansionPackRecordState
    {
        Downloaded = 0,
        Installed = 1
    };

    ExpansionPackManager();
    void OnDownloadTaskEnd(const resources::DownloadTaskInfo& task);
    bool TakeDownloadedFile(const std::string& packId, const std::string& path);
    void EndInstallation(const std::string& packId);
    std::string RecordText() const;

    std::vector<ExpansionPackInfo> m_allInfo;
    const std::string m_assetsPath;
    // Locks are taken in this order: the download manager's, m_saveLock, m_lock.
    std::mutex m_saveLock;
    mutable std::mutex m_lock;   // guards the next two
    std::map<std::string, ExpansionPackRecordState> m_packRecordMap;
    std::optional<std::string> m_installingPackId;
    resources::DownloadManager m_downloadManager;   // last: its thread ends before the others go
};

}   // namespace startup
