#include "patch/stages.h"

#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "engine/files/text.h"
#include "native/bundle_cache.h"
#include "patch/bad_archive.h"
#include "patch/overlays.h"
#include "patch/seven_zip.h"

#include <algorithm>
#include <cmath>
#include <system_error>

namespace patch {
namespace {

using engine::File;
using engine::Folder;

constexpr int IndexTimeout = 30'000;              // ms
constexpr std::int64_t MaxIndexSize = 16 << 20;   // bytes
constexpr std::int64_t MaxListSize = 256 << 20;   // of "inc"

/// A folder that is empty at first and gone at last.
class ScratchFolder
{
public:
    ScratchFolder(std::string folder, const PatcherCallbacks& client) : path(std::move(folder)), m_client(client)
    {
        m_client.deleteDirectory(path);
    }
    ~ScratchFolder() { m_client.deleteDirectory(path); }

    const std::string path;

private:
    const PatcherCallbacks& m_client;
};

/// The folder of the topmost "inc", with its slash: archivers put folders of their choice above it.
std::string FolderOfList(const std::vector<std::string>& files)
{
    const std::string* found = nullptr;
    for (const std::string& file : files) {
        if ((file == "inc" || file.ends_with("/inc")) && (!found || file.size() < found->size()))
            found = &file;
    }
    if (!found)
        throw BadArchive("the archive has no file \"inc\"");
    return found->substr(0, found->size() - 3);
}

/// How the file differs from the index's line; "" when it doesn't.
std::string Mismatch(const std::string& path, const PatchIndex::Archive& archive)
{
    if (File::Size(path) != archive.length)
        return std::to_string(archive.length) + " bytes expected, found " + std::to_string(File::Size(path));
    const std::string md5 = engine::Md5OfFile(path).LowerCase();
    return md5 == engine::LowerCase(archive.md5) ? "" : "MD5 " + archive.md5 + " expected, found " + md5;
}

}   // namespace

/// Listens to one download of the client's.
struct Stages::Transfer
{
    const EngineStatus& status;
    std::int64_t maxSize;
    std::function<void(std::int64_t)> onProgress;
    std::string error = "it was stopped";
    bool isTooLong = false;

    static Transfer& Of(void* param) { return *static_cast<Transfer*>(param); }

    static bool OnProgressChange(void* param, std::int64_t size)
    {
        Transfer& self = Of(param);
        self.isTooLong = size > self.maxSize;
        if (!self.isTooLong && self.onProgress)
            self.onProgress(size);
        return !self.isTooLong && !self.status.isCanceled;
    }
    static void OnRetError(void* param, int code) { Of(param).error = "local error " + std::to_string(code); }
    static void OnNetError(void* param, int failure, int httpStatus)
    {
        Of(param).error = "network error " + std::to_string(failure) + ", HTTP status " + std::to_string(httpStatus);
    }
    static DownloadFileCallback Callback() { return {nullptr, nullptr, OnProgressChange, OnRetError, OnNetError}; }

    [[noreturn]] void Fail(const std::string& url) const
    {
        if (status.isCanceled)
            throw Canceled();
        const std::string failed = "downloading " + url + " failed: ";
        if (isTooLong)
            throw BadArchive(failed + "the server sends more than " + std::to_string(maxSize) + " bytes");
        throw std::runtime_error(failed + error);
    }
};

VersionInfo EngineStatus::LoadLocal(const std::string& folder)
{
    // Read under the lock, or an older reading could be stored after a stage's newer one.
    const std::lock_guard lock(m_mutex);
    const std::optional<native::VersionFile> file = folder.empty() ? std::nullopt : native::VersionFile::Read(folder);
    return m_local = file ? VersionInfo::FromString(file->version) : VersionInfo::MakeInvalid();
}

Stages::Stages(const PatcherConfig& config, const PatcherCallbacks& client, EngineStatus& status)
    : m_config(config), m_client(client), m_status(status), m_downloadFolder(config.resourcePath + "/patcher/download")
{
    if (config.resourcePath.empty())
        throw std::logic_error("the patch engine has no asset folder: Patcher_init comes first");
    m_texts.LoadText(config.stringTableContent);
    m_status.LoadLocal(config.resourcePath);
}

void Stages::Begin(UpdateStage stage, const char* statusText)
{
    ThrowIfCanceled();
    m_status.stage = stage;
    m_client.setStatusText(m_texts[statusText]);
}

void Stages::ThrowIfCanceled() const
{
    if (m_status.isCanceled)
        throw Canceled();
}

Stages::Progress Stages::ProgressBetween(double from, double to) const
{
    return [=, this](double done) {
        m_client.setCurrentProgress(done);
        m_client.setTotalProgress(from + (to - from) * done);
        ThrowIfCanceled();
    };
}

ErrorCode Stages::InitResource()
{
    Begin(UpdateStage::CheckLocalVersion, "checking local version");
    const VersionInfo local = m_status.Local();
    if (!local.IsValid() || local < m_config.minimumVersion || local < m_config.resBaseVersion ||
        AreOverlaysDamaged(m_config.resourcePath, false, ProgressBetween(0, 1)))
        Reset();
    SettleOverlays(m_config.resourcePath);
    m_client.deleteDirectory(m_config.resourcePath + "/patcher/unpacked");
    m_client.setTotalProgress(1);
    return ErrorCode::OK;
}

ErrorCode Stages::FullCheck()
{
    Begin(UpdateStage::CheckLocalVersion, "checking resources");
    if (!AreOverlaysDamaged(m_config.resourcePath, true, ProgressBetween(0, 1)))
        return ErrorCode::OK;
    Reset();
    return ErrorCode::Restart;
}

/// The version file goes first and comes last: a reset that is cut short is repeated at the next start.
void Stages::Reset()
{
    m_client.setStatusText(m_texts["preparing resources"]);
    m_status.SetLocal(VersionInfo::MakeInvalid());
    ClearOverlays(m_config.resourcePath);
    m_client.deleteDirectory(m_config.cachePath);
    if (Folder::Exists(m_config.cachePath))
        throw std::runtime_error("the bundle cache can't be deleted: " + m_config.cachePath);
    if (!m_client.clearInstalledExpansionPack())
        throw std::runtime_error("the record of the expansion packs can't be written");
    if (!m_config.resBasePath.starts_with("assets://") && !m_client.copyResBaseFiles())
        throw std::runtime_error("the shipped resources can't be copied to " + m_config.resBasePath);
    WriteVersionFile(m_config.resourcePath, {m_config.project, m_config.resBaseVersion.ToString(), 0});
    m_status.LoadLocal(m_config.resourcePath);
}

ErrorCode Stages::AutoUpdate()
{
    Begin(UpdateStage::CheckServerVersion, "checking server version");
    m_client.setTotalProgress(0);
    Folder::Create(m_downloadFolder);
    const PatchIndex index = FetchIndex();
    m_status.SetServer(index.newest);
    const std::vector<PatchIndex::Archive> way = index.WayFrom(m_status.Local());
    DeleteDownloadsBut(way);

    double total = 0;
    for (const PatchIndex::Archive& archive : way)
        total += static_cast<double>(archive.length);
    if (total > 0x1p60)
        throw std::runtime_error("patch index: the archives are larger than any disk");
    m_status.totalSize = static_cast<std::int64_t>(total);
    if (!way.empty() && !MayDownload())
        return ErrorCode::Cancel;

    // The total progress follows the downloaded bytes: the client shows sizes and a speed by it.
    double done = 0;
    for (const PatchIndex::Archive& archive : way) {
        const std::string path = m_downloadFolder + "/" + ArchiveName(archive);
        const double from = done / std::max(total, 1.0);
        const double to = (done += static_cast<double>(archive.length)) / std::max(total, 1.0);
        const auto versionAfter = [&](const FileList& list) {
            if (list.range != archive.range)
                throw BadArchive("inc: versions " + archive.range.ToString() + " expected, found " +
                                 list.range.ToString());
            return list.range.to;
        };
        try {
            Download(archive, path, ProgressBetween(from, to));
            Install(path, versionAfter, ProgressBetween(to, to));
        } catch (const BadArchive& error) {
            File::Delete(path);
            throw BadArchive(ArchiveName(archive) + ": " + error.what());
        }
        File::Delete(path);
    }

    Begin(UpdateStage::Defrag, "optimizing resources");
    DefragOverlays(m_config.resourcePath, ProgressBetween(1, 1));
    m_client.setStatusText(m_texts["resources are up to date"]);
    return ErrorCode::OK;
}

PatchIndex Stages::FetchIndex()
{
    std::string text = m_config.newVersionFromDirInfo;
    if (text.empty()) {
        const std::string url = Utility::AddRandomParamToUrl(m_config.address + "/version.txt");
        const std::string path = m_downloadFolder + "/version.txt";
        Transfer transfer{m_status, MaxIndexSize};
        while (!m_client.downloadFile(url, path, IndexTimeout, &transfer, Transfer::Callback()))
            AskToTryAgain(transfer, url);
        text = File::ReadAll(path);
    }
    PatchIndex index = PatchIndex::Parse(text);
    if (index.project != m_config.project)
        throw std::runtime_error("patch index: project \"" + m_config.project + "\" expected, found \"" +
                                 index.project + '"');
    return index;
}

/// Throws unless the player wants to.
void Stages::AskToTryAgain(const Transfer& transfer, const std::string& url) const
{
    if (m_status.isCanceled || transfer.isTooLong ||
        m_client.popMessageBox(m_texts["download failed try again?"], MessageBoxType::YES_NO) != MessageBoxResult::YES)
        transfer.Fail(url);
}

bool Stages::MayDownload()
{
    bool canDownload = true;
    if (!m_client.needConfirmWirelessDownloading(canDownload))
        return canDownload;
    const MessageBoxResult answer =
        m_client.popMessageBox(m_texts["confirm download via wireless network"], MessageBoxType::YES_NO);
    if (answer != MessageBoxResult::None)
        m_client.setConfirmWirelessDownloadingResult(answer == MessageBoxResult::YES);
    return answer == MessageBoxResult::YES;
}

std::string Stages::ArchiveName(const PatchIndex::Archive& archive) const
{
    const std::string name = std::string(PatchNamePrefix) + archive.range.ToString() + m_config.packext;
    if (!engine::IsSafeName(name))
        throw std::runtime_error("the archive name \"" + name + "\" is not allowed");
    return name;
}

/// What is kept of an unfinished download begins with the archive's name.
void Stages::DeleteDownloadsBut(const std::vector<PatchIndex::Archive>& way)
{
    std::vector<std::string> files;
    m_client.forEachFile(m_downloadFolder, &files, [](void* list, const std::string& path) {
        static_cast<std::vector<std::string>*>(list)->push_back(path);
    });
    for (const std::string& file : files) {
        const std::string name = file.substr(file.rfind('/') + 1);
        if (std::ranges::none_of(way, [&](const auto& archive) { return name.starts_with(ArchiveName(archive)); }))
            File::Delete(file);
    }
}

void Stages::Download(const PatchIndex::Archive& archive, const std::string& path, const Progress& progress)
{
    Begin(UpdateStage::Update, "downloading update");
    const std::string& server = m_config.packdownloadurl.empty() ? m_config.address : m_config.packdownloadurl;
    const std::string url = server + "/patches/" + ArchiveName(archive);

    // What an earlier run has left may be of an archive that was published again since: that is worth a second try.
    for (bool isLeftOver = File::Exists(path);; isLeftOver = false) {
        // What is missing of the archive, its unpacked blocks, and their copies in the packages.
        const std::int64_t needed = 3 * archive.length - (isLeftOver ? std::min(File::Size(path), archive.length) : 0);
        if (!m_client.checkDiskFreeSpace(m_downloadFolder, static_cast<std::uint64_t>(needed)))
            throw std::system_error(ENOSPC, std::generic_category(), m_downloadFolder);
        RequireFreeSpace(m_downloadFolder, static_cast<double>(needed));

        Transfer transfer{m_status, archive.length, [&](std::int64_t size) {
                              try {
                                  progress(static_cast<double>(size) / std::max<double>(archive.length, 1));
                              } catch (const Canceled&) {   // the client learns it from the callback's result
                              }
                          }};
        while (!m_client.downloadFileResumable(url, path, archive.md5, &transfer, Transfer::Callback()))
            AskToTryAgain(transfer, url);
        const std::string mismatch = Mismatch(path, archive);
        if (mismatch.empty())
            return;
        File::Delete(path);
        if (!isLeftOver)
            throw BadArchive(mismatch);
    }
}

ErrorCode Stages::LocalUpdate(const std::string& packPath, bool isExpansionPack, double from, double to)
{
    const VersionInfo local = m_status.Local();
    const auto versionAfter = [&](const FileList& list) {
        if (isExpansionPack)
            return local;
        if (!list.range.IsValid() || !list.range.Fits(local))
            throw BadArchive("inc: the versions " + list.range.ToString() + " don't fit " + local.ToString());
        return list.range.to;
    };
    const bool hasShare = std::isfinite(from) && std::isfinite(to);
    Install(packPath, versionAfter, hasShare ? ProgressBetween(from, to) : ProgressBetween(0, 1));
    return ErrorCode::OK;
}

void Stages::Install(const std::string& archivePath, const std::function<VersionInfo(const FileList&)>& versionAfter,
                     const Progress& progress)
{
    Begin(UpdateStage::Update, "installing update");
    progress(0);
    const ScratchFolder unpacked(m_config.resourcePath + "/patcher/unpacked", m_client);
    const std::vector<std::string> files = Unpack7z(archivePath, unpacked.path, [&](double at) { progress(at / 2); });
    const std::string top = unpacked.path + "/" + FolderOfList(files);
    if (File::Size(top + "inc") > MaxListSize)
        throw BadArchive("inc: it is too long");
    const FileList list = FileList::Parse(File::ReadAll(top + "inc"));
    if (list.project != m_config.project)
        throw BadArchive("inc: project \"" + m_config.project + "\" expected, found \"" + list.project + '"');
    const VersionInfo version = versionAfter(list);

    Commit commit(m_config.resourcePath, list.paths);
    double done = 0;
    for (const std::string& path : list.paths) {
        progress(0.5 + 0.5 * done++ / static_cast<double>(list.paths.size()));
        commit.Put(path, DataBlock(top + "element/" + path, path));
    }
    commit.Prepare();
    DeleteCachedBundles(list.paths);
    progress(1);
    commit.Finish(version.ToString());
    m_status.LoadLocal(m_config.resourcePath);
}

/// The loader takes a bundle out of its cache without a look at the package.
void Stages::DeleteCachedBundles(const std::vector<std::string>& paths) const
{
    if (!Folder::Exists(m_config.cachePath))
        return;
    std::vector<std::string> deleted;
    for (const std::string& path : paths) {
        const native::BundleCachePair pair(m_config.cachePath, path);
        for (const std::string& file : {pair.header, pair.bundle}) {
            if (File::Exists(file)) {
                File::Delete(file);
                deleted.push_back(native::PackageName(path));
            }
        }
    }
    native::SyncFoldersOf(m_config.cachePath, deleted);
}

}   // namespace patch
