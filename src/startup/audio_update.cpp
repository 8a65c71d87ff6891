/*
 * Brings the sound banks on the disk up to the server's index. A coroutine on the main thread
 * compares the two indexes, settles disk space and the player's consent, and then handles one bank
 * at a time, each on a worker thread that it polls once a frame. The two sides share a single
 * Worker: the thread reports through its result and the status board, and the main thread ends it
 * through the stop flag. Until the last bank is in place the local index stays older than the
 * server's, which makes an interrupted update start its comparison again.
 */
#include "startup/audio_update.h"

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/safe_path.h"
#include "engine/web/web_error.h"
#include "foundation/platform/ec_platform_info.h"
#include "foundation/platform/platform_config.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/start_up_object.h"
#include "net/fetch.h"
#include "resources/download/file_downloader.h"
#include "sound/events/sound_bank_manager.h"
#include "startup/bank_index.h"
#include "startup/game_update_manager.h"
#include "startup/patcher/download_errors.h"
#include "startup/patcher/stage_thread.h"
#include "startup/patcher/status_board.h"
#include "startup/screens/update_message_box.h"
#include "startup/update_texts.h"
#include "startup/web_client.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <span>

namespace startup {

using foundation::EntryPointParam;

struct AudioUpdate::Worker
{
    StatusBoard board;
    std::atomic<bool> isStopped = false;
    // Retry is also what a running thread shows, so Download takes it as a reason to wait another
    // frame.
    StageThread<DownloadFileResumableOnceRet> downloadRet{DownloadFileResumableOnceRet::Retry,
                                                          DownloadFileResumableOnceRet::Fail};
};

namespace {

constexpr std::int64_t spareBytes = 1 << 20;                    // free on the disk, beyond the banks
constexpr std::int64_t beyondAnyDisk = std::int64_t{1} << 60;   // bytes; sums stop here

/// An index with the text that it points into.
struct IndexFile
{
    // Neither copied nor moved: the entries are views into `text`, and those of a copy would still
    // point into the first object's string.
    IndexFile() = default;
    IndexFile(const IndexFile&) = delete;

    /// Throws as BankIndex::Parse does.
    void Read(std::string bytes, BankIndex::Sizes sizes)
    {
        // The text has to reach its final place before it is parsed, since the entries will point
        // into it.
        text = std::move(bytes);
        index = BankIndex::Parse(text, sizes);
    }

    std::string text;
    BankIndex index;
};

std::string LocalIndexPath()
{
    return EntryPointParam::AssetsPath() + "/index.idx";
}

/// Where banks lie until they are whole. The old ones stay in their places so long.
std::string ArrivalFolder()
{
    return EntryPointParam::AssetsPath() + "/temp/audio";
}

/// Until there is one.
Job FetchServerIndex(std::string url, IndexFile& server)
{
    const WebClientWithTimeout client{.Timeout = 30'000};
    for (DownloadState answer;;) {
        co_await client.Download(url + net::TimeQuery(), answer);
        // An empty answer without an error is asked for again, with no message to the player.
        if (!answer.exception && answer.result.empty())
            continue;
        try {
            if (!answer.exception) {
                server.Read(std::move(answer.result), BankIndex::Sizes::Required);
                co_return;
            }
        } catch (const std::runtime_error& error) {
            // Text that isn't an index is treated like a failed download. The error is only stored
            // here, because a coroutine can't co_await inside a catch block, and the message box
            // has to be awaited.
            answer.exception = url + ": " + error.what();
        }
        Log::Error(*answer.exception);
        co_await UpdateMessageBox::Pop(Translate("failed to check for update. click confirm to retry"),
                                       MessageBoxType::OK);
    }
}

/// Of the shipped banks.
std::string SeedPath()
{
    return "Audio/GeneratedSoundBanks/" + sound::SoundBasePathGetter::GetPlatformName() + "/index.idx";
}

/// The index of the shipped banks becomes the local one. A failure is logged and returns false.
bool SeedLocalIndex()
{
    const std::string seed = SeedPath();
    try {
        const std::string text = foundation::StreamingAssetHelper::ReadFileText(seed);
        // Parsed just for its exceptions: text that is no index must not become the local one,
        // where it would stop every later update.
        BankIndex::Parse(text, BankIndex::Sizes::Ignored);
        File::Write(LocalIndexPath(), text);
        return true;
    } catch (const std::runtime_error& error) {
        Log::Warning(error.what());
        Log::Error("Read content of StreamingAssets/" + seed + " failed.");
        return false;
    }
}

/// A failure is logged and returns false.
bool ReadLocalIndex(IndexFile& local)
{
    // Seeding happens when the file is missing. A local index that exists but can't be read is
    // left as it is, and the update ends.
    if (!File::Exists(LocalIndexPath()) && !SeedLocalIndex())
        return false;
    try {
        // Sizes are ignored because ForgetBanks writes lines without them.
        local.Read(File::ReadAll(LocalIndexPath()), BankIndex::Sizes::Ignored);
        return true;
    } catch (const std::runtime_error& error) {
        Log::Warning(error.what());
        Log::Error("Read content of " + LocalIndexPath() + " failed.");
        return false;
    }
}

/// No digest checks these files, so the server may name nothing but banks in the asset folder.
void DropForeignNames(BankIndex& index)
{
    std::erase_if(index.entries, [](const BankIndex::Entry& entry) {
        if (IsSafePath(entry.name) && entry.name.ends_with(".bnk"))
            return false;
        Log::Error("[update audio] a .bnk file inside the asset folder expected, found \"" + std::string(entry.name) +
                   '"');
        return true;
    });
}

/// Moves the banks that the client was shipped with to the end and returns how many others there are. A studio that takes
/// an update back names them again, but its server may never have had them.
std::size_t MoveShippedToEnd(std::vector<BankIndex::Entry>& banks)
{
    // Has to live as long as `known`, which holds views into its text.
    IndexFile shipped;
    try {
        shipped.Read(foundation::StreamingAssetHelper::ReadFileText(SeedPath()), BankIndex::Sizes::Ignored);
    } catch (const std::runtime_error& error) {
        Log::Warning(error.what());
        return banks.size();
    }
    std::set<std::pair<std::string_view, std::string_view>> known;
    for (const BankIndex::Entry& bank : shipped.index.entries)
        known.emplace(bank.name, bank.hash);
    const std::string folder = sound::SoundBasePathGetter::ShippedFolder() + "/";
    // A bank counts as shipped if name and hash match and the file is really there. The partition
    // is stable, so the downloads keep the order of the server's index. It returns the second
    // group: of 5 banks with 2 shipped, `end` holds 2 and the result is 3.
    const auto end = std::ranges::stable_partition(banks, [&](const BankIndex::Entry& bank) {
        return !known.contains({bank.name, bank.hash}) || !File::Exists(folder + std::string(bank.name));
    });
    return banks.size() - end.size();
}

// Each bank adds at most what is left up to the cap, so absurd sizes in an index can't overflow
// the sum, and there is still room to add the spare bytes to it.
std::int64_t SumOfSizes(std::span<const BankIndex::Entry> banks)
{
    std::int64_t sum = 0;
    for (const BankIndex::Entry& bank : banks)
        sum += std::min(bank.size, beyondAnyDisk - sum);
    return sum;
}

/// Of the banks that an interrupted update has begun: they take their room already.
std::int64_t ArrivedBytes(std::span<const BankIndex::Entry> banks)
{
    std::int64_t sum = 0;
    for (const BankIndex::Entry& bank : banks) {
        const std::string path = ArrivalFolder() + "/" + std::string(bank.name);
        // Counts no more than the size in the index, so that an overlong leftover can't lower the
        // needed space below what the other banks take. A bank of size 0, whose length is unknown,
        // adds nothing.
        if (File::Exists(path))
            sum += std::min(bank.size, File::Size(path));
    }
    return sum;
}

/// Takes banks that are about to be replaced out of the local index, and makes it older than any of the server's: after
/// an interruption they count as changed, whatever the studio has published meanwhile.
void ForgetBanks(BankIndex local, const std::vector<BankIndex::Entry>& banks)
{
    std::set<std::string_view> names;
    for (const BankIndex::Entry& bank : banks)
        names.insert(bank.name);
    // If the local index names none of these banks it stays untouched: a missing name counts as
    // changed anyway.
    if (std::erase_if(local.entries, [&](const BankIndex::Entry& entry) { return names.contains(entry.name); }) == 0)
        return;
    std::string text;
    for (const BankIndex::Entry& entry : local.entries)
        text.append(entry.name).append(",").append(entry.hash).append("\n");
    // The last line of an index is its version. With b.bnk forgotten, an index of a.bnk and b.bnk
    // becomes the line of a.bnk followed by "0".
    File::Write(LocalIndexPath(), text + "0");
}

}   // namespace

AudioUpdate::Worker& AudioUpdate::GetWorker()
{
    // Never deleted, so that no destructor at the program's exit takes it from a thread that still
    // runs.
    static Worker& worker = *new Worker;
    return worker;
}

// The flag ends both the transfer and the wait between two tries, and the thread then returns
// Fail. It is cleared after the join, because a thread that hadn't seen it yet would go on; left
// set, it would make every later download fail.
void AudioUpdate::Release()
{
    Worker& worker = GetWorker();
    worker.isStopped = true;
    worker.downloadRet.Join();
    worker.isStopped = false;
}

Job AudioUpdate::UpdateCoroutine(Handle<UIPanelUpdate> panel, bool bSkipResourceUpdate)
{
    panel->Reset(UIPanelUpdate::Versions::Resources);
    if (bSkipResourceUpdate)
        co_return;

    panel->sub_statusText->SetText(Translate("checking for audio update"));
    const std::string folderUrl =
        RequireAttribute(foundation::PlatformConfig::GetConfig("resource_update"), "address") + "/audio/";
    // Both stay in the coroutine's frame until the end: the entries of `banks` are views into the
    // server's text, and ForgetBanks reads the local one.
    IndexFile server, local;
    co_await FetchServerIndex(folderUrl + "index.idx", server);
    if (!ReadLocalIndex(local))
        co_return;

    panel->sub_resourceNewestVersion->SetText(std::to_string(server.index.version));
    panel->sub_resourceLocalVersion->SetText(std::to_string(local.index.version));
    panel->sub_statusText->SetText(Translate("waiting for audio finish update"));
    if (local.index.version >= server.index.version)
        co_return;

    // Comes before any name is joined to a path: from here on the names decide which files are
    // deleted and replaced.
    DropForeignNames(server.index);
    std::vector<BankIndex::Entry> banks = server.index.ChangedSince(local.index);
    if (banks.empty())
        co_return;
    // The spans below refer to `banks` in its new order, so it must not be reordered or resized
    // after this.
    const std::size_t downloadCount = MoveShippedToEnd(banks);
    const std::span downloads = std::span(banks).first(downloadCount);
    const std::int64_t totalSize = SumOfSizes(downloads);
    // With 10 MB to fetch and 4 MB of it already in the arrival folder, this asks for 6 MB and the
    // spare bytes.
    const std::int64_t neededBytes = totalSize - ArrivedBytes(downloads) + spareBytes;
    if (!foundation::ECPlatformInfo::checkDiskFreeSpace(EntryPointParam::AssetsPath(),
                                                        static_cast<std::uint64_t>(neededBytes))) {
        Log::Error("[update audio] not enough space");
        co_return;
    }
    // Stays true when shipped copies serve all the changed banks: there is nothing to ask the
    // player then.
    bool mayDownload = true;
    if (!downloads.empty())
        co_await GameUpdateManager::Instance().ConfirmWirelessDownloading(mayDownload);
    if (!mayDownload)
        co_return;

    try {
        // The index forgets the banks before the first one is touched. If a deletion then fails,
        // or the client is killed, the next start finds them missing from the index and takes them
        // up again.
        ForgetBanks(local.index, banks);
        for (const BankIndex::Entry& bank : std::span(banks).subspan(downloadCount))
            File::Delete(EntryPointParam::AssetsPath() + "/" + std::string(bank.name));   // it hides the shipped one
    } catch (const std::system_error& error) {
        Log::Exception(error);
        co_return;
    }

    // The board outlives an update, so the values of an earlier one are cleared here, while no
    // download thread is running.
    StatusBoard& board = GetWorker().board;
    board.Set(&WorkStatus::totalSize, totalSize);
    board.Set(&WorkStatus::currentSize, 0);
    board.Set(&WorkStatus::totalProgress, 0);
    for (const BankIndex::Entry& bank : downloads) {
        const std::string name(bank.name);
        const DownloadTask task{folderUrl + name, ArrivalFolder() + "/" + name,
                                EntryPointParam::AssetsPath() + "/" + name, bank.size};
        co_await Download(task, GameUpdateManager::Instance().StringTable(), panel);
    }

    sound::SoundBankManager::ReloadAllBanksAfterAudioUpdated();
    // If this write fails, the older index stays, and the next start fetches the same banks again.
    RunLogged([&] { File::Write(LocalIndexPath(), server.text); });   // the banks are there: the game can start
    RunLogged([] { Folder::Delete(ArrivalFolder()); });               // with parts of banks that nobody wants any more
}

Job AudioUpdate::Download(DownloadTask task, const patch::StringTable& texts, Handle<UIPanelUpdate> panel)
{
    Worker& worker = GetWorker();
    // The thread gets its own copy of the task, so it doesn't depend on this coroutine's frame.
    const auto start = [&] { worker.downloadRet.Start([task] { return OnThreadProcess(task); }, LogStageException); };
    start();
    for (;;) {
        const DownloadFileResumableOnceRet result = worker.downloadRet.Result();
        if (result == DownloadFileResumableOnceRet::OK)
            co_return;
        // OnThreadProcess has used up the silent retries by now, so a Fail goes to the player. A
        // yes starts the same task again; bytes that arrived before a broken connection may still
        // be in the arrival folder.
        if (result == DownloadFileResumableOnceRet::Fail) {
            bool triesAgain = false;
            co_await RetryDownload(texts, triesAgain);
            if (!triesAgain)
                co_await QuitClient();
            start();
        }
        panel->sub_progressText->SetText(
            FormatProgressSize(worker.board.Get(&WorkStatus::currentSize), worker.board.Get(&WorkStatus::totalSize)));
        panel->sub_progress->SetValue(static_cast<float>(worker.board.Get(&WorkStatus::totalProgress)));
        co_await NextFrame();
    }
}

Job AudioUpdate::RetryDownload(const patch::StringTable& texts, bool& result)
{
    return UpdateMessageBox::Ask(texts["download failed try again?"], result);
}

AudioUpdate::DownloadFileResumableOnceRet AudioUpdate::OnThreadProcess(const DownloadTask& task)
{
    // DownloadFile settles Retry itself, so this thread ends with OK or Fail.
    const DownloadFileResumableOnceRet result = DownloadFile(task.Url, task.ArrivalPath);
    if (result != DownloadFileResumableOnceRet::OK)
        return result;
    try {
        // It may be the login page of a public network. Once the index is stored, nothing would fetch this bank again.
        const std::int64_t size = File::Size(task.ArrivalPath);
        if (task.Size != 0 && size != task.Size)
            throw std::runtime_error(ToText(task.Size) + " bytes expected, found " + ToText(size));
        Folder::Create(std::filesystem::path(task.LocalPath).parent_path());
        // Runs after the size check, so the old bank stays usable until a complete one takes its
        // name.
        std::filesystem::rename(task.ArrivalPath, task.LocalPath);
        StatusBoard& board = GetWorker().board;
        // Adds the bank once it is in place, so a failed try isn't counted twice. The main thread
        // merely reads the value while this thread runs, so nothing can come between Get and Set.
        board.Set(&WorkStatus::currentSize, board.Get(&WorkStatus::currentSize) + size);
        return result;
    } catch (const std::runtime_error& error) {
        Log::Error(DownloadErrorText(LocalErrorKind(error), task.Url, error));
    }
    // Reached when the bank has the wrong size or can't be moved. The next try then begins with an
    // empty file instead of this one.
    File::Delete(task.ArrivalPath);
    return DownloadFileResumableOnceRet::Fail;
}

AudioUpdate::DownloadFileResumableOnceRet AudioUpdate::DownloadFile(const std::string& url,
                                                                    const std::string& localPath)
{
    // A file that isn't marked as in progress can't be continued, such as one that had arrived in
    // full when the client was killed before the move.
    if (File::Exists(localPath) && !resources::FileDownloader::IsFileInProgress(localPath))
        File::Delete(localPath);
    // A main thread that waits in Release looks paused for ever.
    for (; !GetWorker().isStopped; std::this_thread::sleep_for(std::chrono::milliseconds(100))) {
        const DownloadFileResumableOnceRet result = DownloadFileResumableOnce(url, localPath);
        if (result != DownloadFileResumableOnceRet::Retry)
            return result;
    }
    return DownloadFileResumableOnceRet::Fail;
}

AudioUpdate::DownloadFileResumableOnceRet AudioUpdate::DownloadFileResumableOnce(const std::string& url,
                                                                                 const std::string& localPath)
{
    StatusBoard& board = GetWorker().board;
    const std::int64_t currentSize = board.Get(&WorkStatus::currentSize);
    const auto totalSize = static_cast<double>(board.Get(&WorkStatus::totalSize));
    auto result = DownloadFileResumableOnceRet::Fail;   // stays so when it is stopped

    resources::FileDownloader downloader;
    downloader.Timeout = 0;
    downloader.ShouldStop = [] { return GetWorker().isStopped.load(); };
    // Progress covers all banks. With 300 of 1000 bytes in finished banks and 350 received of the
    // current one, it shows 0.65. If the index gives 0 for every size, the total is 0 and the bar
    // stays empty.
    const auto showReceived = [&](std::int64_t currentDownloadFileSize) {
        const auto done = static_cast<double>(currentSize + currentDownloadFileSize);
        board.Set(&WorkStatus::totalProgress, totalSize > 0 ? done / totalSize : 0);
    };
    downloader.ReceivedWithoutSize.Add(showReceived);
    downloader.ProgressChanged.Add([&](const resources::DownloadEventArgs& now) { showReceived(now.CurrentFileSize); });
    // Sets the one value that means success: a download that returns without this event, as a
    // stopped one does, counts as Fail. The handlers refer to locals of this call and must not run
    // after it.
    downloader.DownloadComplete.Add([&] { result = DownloadFileResumableOnceRet::OK; });

    try {
        // A bank's name may contain folders: for "en/a.bnk" this creates "en" in the arrival
        // folder.
        Folder::Create(localPath.substr(0, localPath.rfind('/')));
        downloader.Download(url, localPath);
    } catch (const WebError& error) {
        Log::Error("WebException occurs when downloading " + url +
                   ". Exception.Status:" + std::to_string(static_cast<int>(error.failure)) +
                   ". Response.StatusCode:" + std::to_string(error.status) + ". Exception:" + error.what());
        // A connection that broke while the client was suspended says nothing about the server, so
        // DownloadFile tries again after a short sleep and the player isn't asked. Other web
        // errors end as Fail.
        if (GameUpdateManager::IsProcessJustResumed()) {
            Log::Error("downloadFileResumable retry because IsProcessJustResumed");
            return DownloadFileResumableOnceRet::Retry;
        }
    } catch (const std::exception& error) {
        Log::Error(DownloadErrorText(LocalErrorKind(error), url, error));
    }
    return result;
}

}   // namespace startup
