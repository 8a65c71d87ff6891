/*
 * Runs the patch engine's stages on one worker thread and holds the state their callbacks share.
 * setup comes first, while no stage runs; a start method then hands a body to m_stage, and the
 * main thread polls until it is no longer busy. Release undoes this in a fixed order: end the
 * waits, cancel, join, and only then drop the configuration. The expansion pack stage is the one
 * body written out here: it checks each downloaded pack, passes it to the engine and tells the
 * player about failures.
 */
#include "startup/patcher/patcher.h"

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "startup/game_update_manager.h"
#include "startup/patcher/expansion_pack_manager.h"
#include "startup/update_texts.h"

namespace startup {

using engine::Log;

namespace {

struct ExpansionPackItem
{
    ExpansionPackInfo info;
    std::string path;
    double size = 0;   // bytes
};

// A pack whose file is missing stays in the list with size 0, so it takes no share of the
// progress.
std::vector<ExpansionPackItem> DownloadedPacks(const ExpansionPackManager& packs)
{
    std::vector<ExpansionPackItem> items;
    for (const ExpansionPackInfo& info : packs.PackInfoList()) {
        if (packs.GetPackStateType(info.id) != ExpansionPackStateType::Downloaded)
            continue;
        const std::string path = packs.MakePackFilePath(info.id);
        items.push_back({info, path, engine::File::Exists(path) ? static_cast<double>(engine::File::Size(path)) : 0});
    }
    return items;
}

}   // namespace

Patcher& Patcher::instance()
{
    // Never deleted, so no destructor has to join the stage thread while the process exits.
    static Patcher& patcher = *new Patcher;
    return patcher;
}

Patcher::Patcher()
{
    // Matched by position: swapping two callbacks of the same signature, such as the two progress
    // setters, would still compile. They reach the object through instance(), so none may run
    // before this constructor has returned.
    patch::Patcher_init_callbacks({setTotalProgress, setCurrentProgress, setStatusText, setErrorText, forEachFile,
                                   deleteDirectory, downloadFile, downloadFileResumable, checkDiskFreeSpace,
                                   popMessageBox, needConfirmWirelessDownloading, setConfirmWirelessDownloadingResult,
                                   clearInstalledExpansionPack, copyResBaseFiles});
}

void Patcher::setup(const PatcherConfig& config, std::string resBaseRelativePath)
{
    GameUpdateManager::Instance();   // before a stage thread can be its first user
    // Set only by an earlier Release. Waits hold the raw pointer, so replacing the flag under a
    // running stage would leave them a dangling one.
    if (m_quitFlag->IsSet())
        m_quitFlag = std::make_unique<Flag>();
    m_config = config;
    m_resBaseRelativePath = std::move(resBaseRelativePath);
    patch::Patcher_init(config);
}

void Patcher::Release()
{
    // Must precede the join: a stage thread may be waiting for the main thread, which is about to
    // block here.
    m_quitFlag->Set();
    patch::Patcher_cancelOperation();
    const bool wasBusy = isBusy();
    if (wasBusy)
        Log::Message("Patcher release start");
    m_stage.Join();
    if (wasBusy)
        Log::Message("Patcher release end");
    patch::Patcher_release();
    m_config = {};
}

bool Patcher::cancel()
{
    patch::Patcher_cancelOperation();
    return true;
}

bool Patcher::startThread(std::function<ErrorCode()> body, ExceptionHandler handler)
{
    Log::Warning("createThread patcher");
    m_isSubThreadMode = true;
    // The cancel request is cleared only if the thread really starts, so a refused start can't
    // revive a stage that is being cancelled.
    return m_stage.Start(std::move(body), std::move(handler), patch::Patcher_clearCancel);
}

bool Patcher::startInitResource(ExceptionHandler handler)
{
    return startThread(patch::Patcher_initresource, std::move(handler));
}

bool Patcher::startAutoUpdate(ExceptionHandler handler)
{
    return startThread(patch::Patcher_autoupdate, std::move(handler));
}

bool Patcher::startFullcheck(ExceptionHandler handler)
{
    return startThread(patch::Patcher_fullcheck, std::move(handler));
}

bool Patcher::startLocalUpdate(const std::string& localPackPath, ExceptionHandler handler)
{
    // Copies the path, because the stage outlives the caller's string.
    return startThread([=] { return patch::Patcher_localupdate(localPackPath, std::nullopt, 0, 1); },
                       std::move(handler));
}

bool Patcher::startExpansionPackUpdate(ExceptionHandler handler)
{
    return startThread([this] { return expansionPackUpdateProc(); }, std::move(handler));
}

Patcher::ErrorCode Patcher::expansionPackUpdateProc()
{
    ExpansionPackManager& packs = ExpansionPackManager::Instance();
    const std::vector<ExpansionPackItem> items = DownloadedPacks(packs);
    double sum = 0;
    for (const ExpansionPackItem& item : items)
        sum += item.size;
    // Keeps the divisions below defined when all sizes are 0.
    sum = std::max(sum, 1.0);

    double done = 0;
    // Each pack gets a slice of the bar by its size: 30 and 10 bytes give 0 to 0.75 and 0.75 to 1.
    for (const auto& [info, path, size] : items) {
        if (m_quitFlag->IsSet())
            return ErrorCode::Cancel;
        ErrorCode result = ErrorCode::Fail;
        // Packs carry scripts: what lies in their folder is not installed on trust.
        if (resources::DownloadManager::CalcFileMd5(path) == engine::LowerCase(info.md5)) {
            result = patch::Patcher_localupdate(path, info.id, done / sum, (done + size) / sum);
        } else {
            setErrorText(path + ": MD5 " + info.md5 + " expected");
            packs.DiscardDownloadedPack(info.id);
        }
        done += size;

        // Ends the stage before this pack is recorded as installed; later packs are not touched.
        if (result == ErrorCode::Restart)
            return result;
        if (result == ErrorCode::OK) {
            packs.OnInstallSucceeded(info.id);
        } else {
            Log::Warning("expansion pack " + info.id + ": " + getErrorText());
            popMessageBox(FillText(Translate("expansion pack {0} installation failed"), info.name),
                          patch::MessageBoxType::OK);
        }
    }
    return ErrorCode::OK;
}

engine::Job Patcher::installExpansionPackInGame(std::string /*packId*/)
{
    co_await engine::NextFrame();
}

}   // namespace startup
