#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/web/web_request.h"
#include "native/game_packages.h"
#include "net/fetch.h"

#include <algorithm>

// What the start-up object deletes from the client's files, and what it fetches into them.
namespace client {

namespace {

/// Marks an asset folder that held nothing, or all of the game's packages, at a start. It outlives a recovery like all
/// ".sv" files.
constexpr const char* ownFolderMark = "/client_folder.sv";

Job ConfirmRecoveryComplete()
{
    Log::Message("recovery complete");
    Frame::Quit();
    co_return;
}

void TakePlatformConfig(const std::string& filePath, const WebRequest& answer)
{
    try {
        File::Write(filePath, answer.Body());
        EntryPointSettings::platform_config_path_by_web = filePath;
        Log::Warning(" DownLoadPlatformConfigToLocalFile filePath =" + filePath);
    } catch (const std::system_error& error) {
        Log::Message("download failed to create file:" + filePath);
        Log::Message(std::string("download exception:") + error.what());
    }
}

}   // namespace

void EntryPoint::ClaimAssetsFolder()
{
    try {
        Folder::Create(AssetsPath);
        if (File::Exists(AssetsPath + ownFolderMark))
            return;
        auto isThere = [](const char* name) { return File::Exists(AssetsPath + "/package/" + name + ".png"); };
        const bool isEmpty = Folder::Files(AssetsPath).empty() && Folder::Folders(AssetsPath).empty();
        if (isEmpty || std::ranges::all_of(native::GamePackages, isThere))
            File::Write(AssetsPath + ownFolderMark, "The client may delete everything in this folder.\n");
    } catch (const std::system_error& error) {
        Log::Warning(std::string("the asset folder can't be written: ") + error.what());
    }
}

void EntryPoint::RecoveryClient()
{
    if (AssetsPath != AppFolders::Instance().persistent && !File::Exists(AssetsPath + ownFolderMark))
        throw std::runtime_error("recovery: \"" + AssetsPath + "\" held other files before the client came");
    for (const std::string& folder : Folder::Folders(AssetsPath))
        Folder::Delete(folder);
    for (const std::string& file : Folder::Files(AssetsPath)) {
        if (!file.ends_with(".sv"))
            File::Delete(file);
    }
    StartJob(ConfirmRecoveryComplete());
}

void EntryPoint::StartDownloadPlatformConfig(const std::string& webUrl, const std::string& filePath)
{
    const std::string address = webUrl + net::TimeQuery();
    Log::Warning("DownLoadUrlFileToLocalFile download = " + address);
    StartJob(net::Fetch(address, [filePath](const WebRequest& answer) { TakePlatformConfig(filePath, answer); }));
}

}   // namespace client
