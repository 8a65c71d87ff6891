/*
 * Keeps one engine for the whole process, with the client's callbacks, the settings and the
 * status, and runs every stage on it through RunStage, which turns exceptions into result codes.
 * Queries and canceling go straight to the status. The callbacks must be registered before the
 * first stage, since RunStage calls one of them before anything else.
 */
#include "patch/patch_engine.h"

#include "native/file_packages.h"
#include "patch/stages.h"

namespace patch {
namespace {

constexpr int WritableLayer = 4;

struct Engine
{
    PatcherCallbacks client{};
    PatcherConfig config;
    EngineStatus status;
};

Engine& TheEngine()
{
    // Made at the first call, which the language guards against two threads at once. It is never
    // deleted, so a thread that still asks while the process exits finds it alive.
    static Engine& engine = *new Engine;
    return engine;
}

template <class Work>
ErrorCode RunStage(Work work)
{
    auto& [client, config, status] = TheEngine();
    // Stays Fail when the work throws, as the assignment below is then never reached.
    ErrorCode result = ErrorCode::Fail;
    client.setErrorText("");
    status.totalSize = 0;
    try {
        // Made anew for each stage, so only the settings, callbacks and status carry over. It
        // stands inside the try because an exception from its constructor has to become Fail as
        // well.
        Stages stages(config, client, status);
        result = work(stages);
    } catch (const Stages::Canceled&) {
        // A cancel is no error, so the text stays empty as set above.
        result = ErrorCode::Cancel;
    } catch (const std::exception& error) {
        client.setErrorText(error.what());
    }
    status.stage = UpdateStage::None;
    return result;
}

}   // namespace

void Patcher_downloadFile_callOnFileStart(const DownloadFileCallback& callback, void* param, std::int64_t totalSize)
{
    if (callback.OnFileStart)
        callback.OnFileStart(param, totalSize);
}

void Patcher_downloadFile_callOnFileDone(const DownloadFileCallback& callback, void* param)
{
    if (callback.OnFileDone)
        callback.OnFileDone(param);
}

bool Patcher_downloadFile_callOnProgressChange(const DownloadFileCallback& callback, void* param, std::int64_t size)
{
    // Without a callback the answer is true, so the download goes on.
    return !callback.OnProgressChange || callback.OnProgressChange(param, size);
}

void Patcher_downloadFile_callOnRetError(const DownloadFileCallback& callback, void* param, int errorCode)
{
    if (callback.OnRetError)
        callback.OnRetError(param, errorCode);
}

void Patcher_downloadFile_callOnNetError(const DownloadFileCallback& callback, void* param, int failure, int status)
{
    if (callback.OnNetError)
        callback.OnNetError(param, failure, status);
}

void Patcher_forEachFile_callCallback(FileVisitor pfunc, void* userdata, const std::string& path)
{
    // Unlike the download callbacks, `pfunc` isn't tested and must be set.
    pfunc(userdata, path);
}

void Patcher_init_callbacks(const PatcherCallbacks& callbacks)
{
    TheEngine().client = callbacks;
}

void Patcher_init(const PatcherConfig& config)
{
    Engine& engine = TheEngine();
    engine.config = config;
    engine.status.isCanceled = false;
    engine.status.totalSize = 0;
    engine.status.LoadLocal(config.resourcePath);
    // The client compares the versions also when it skips the update.
    engine.status.SetServer(PatchIndex::ParseNewest(config.newVersionFromDirInfo));
}

void Patcher_release()
{
    // Empties the settings, and with them the cancel mark and the total size; the registered
    // callbacks stay.
    Patcher_init({});
}

ErrorCode Patcher_initresource()
{
    return RunStage([](Stages& stages) { return stages.InitResource(); });
}

ErrorCode Patcher_autoupdate()
{
    return RunStage([](Stages& stages) { return stages.AutoUpdate(); });
}

ErrorCode Patcher_localupdate(const std::string& packPath, const std::optional<std::string>& packId, double from,
                              double to)
{
    // Only whether there is an id is passed on, not its text, so an empty id also makes the
    // archive an expansion pack.
    return RunStage([&](Stages& stages) { return stages.LocalUpdate(packPath, packId.has_value(), from, to); });
}

ErrorCode Patcher_fullcheck()
{
    return RunStage([](Stages& stages) { return stages.FullCheck(); });
}

void Patcher_cancelOperation()
{
    // This only sets a mark. It outlasts the stage, so stages started later see it too until it is
    // cleared.
    TheEngine().status.isCanceled = true;
}

void Patcher_clearCancel()
{
    TheEngine().status.isCanceled = false;
}

bool Patcher_isCanceled()
{
    return TheEngine().status.isCanceled;
}

UpdateStage Patcher_getUpdateStage()
{
    return TheEngine().status.stage;
}

std::int64_t Patcher_getUpdateTotalSize()
{
    return TheEngine().status.totalSize;
}

VersionInfo Patcher_getLocalVersion()
{
    return TheEngine().status.Local();
}

VersionInfo Patcher_getServerVersion()
{
    return TheEngine().status.Server();
}

VersionInfo Patcher_loadLocalVersion()
{
    const std::string& folder = TheEngine().config.resourcePath;
    // Before Patcher_init, and after Patcher_release, the settings name no folder, and the layer's
    // own is read.
    return TheEngine().status.LoadLocal(folder.empty() ? native::LayerFolder(WritableLayer) : folder);
}

std::string Patcher_loadPreviewPackMd5()
{
    return {};
}

std::string Patcher_getServerPreviewPackMd5()
{
    return {};
}

}   // namespace patch
