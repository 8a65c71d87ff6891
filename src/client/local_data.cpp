#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/web/web_request.h"
#include "net/dir_client.h"

// What the start-up object deletes from the client's files, and what it fetches into them.
namespace client {

namespace {

/// Marks an asset folder that held nothing when the client first came. It outlives a recovery like all ".sv" files.
constexpr const char* ownFolderMark = "/client_folder.sv";

Job ConfirmRecoveryComplete()
{
    Log::Message("recovery complete");
    EntryPoint::ExitGame();
    co_return;
}

/// Makes every request differ from the one before, so that no cache on the way answers it.
std::string TimeQuery()
{
    return "?time=" + std::to_string(Time::WallClock() / 1000);
}

/// Hands the answer on; a failure is only logged.
Job Fetch(std::string url, std::function<void(const WebRequest&)> take)
{
    const std::shared_ptr<WebRequest> request = WebRequest::Get(url);
    co_await Done(*request);
    if (request->HasFailed())
        Log::Message(request->Error());
    else
        take(*request);
}

Job HttpGet(std::string url, std::string url2)
{
    const std::string key = TimeQuery();
    Log::Warning("https download = " + url + key);
    co_await Fetch(url + key, [](const WebRequest& list) {
        Log::Message(list.Text());
        net::DirClient::Instance().Info().versionList_str = list.Text();
    });
    Log::Warning("https download = " + url2);
    co_await Fetch(url2 + key, [](const WebRequest& document) {
        Log::Warning(" Get ok 2 : =" + document.Text());
        net::DirClient::Instance().Info().version_str = document.Text();
        net::DirClient::Instance().m_requesting = false;
    });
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
        if (Folder::Files(AssetsPath).empty() && Folder::Folders(AssetsPath).empty())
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

void EntryPoint::GetVersonFile(const std::string& url)
{
    patchWebUrl = url;
    StartJob(HttpGet(url + "/version.txt", url + "/version.xml"));
}

void EntryPoint::StartDownloadPlatformConfig(const std::string& webUrl, const std::string& filePath)
{
    const std::string address = webUrl + TimeQuery();
    Log::Warning("DownLoadUrlFileToLocalFile download = " + address);
    StartJob(Fetch(address, [filePath](const WebRequest& answer) { TakePlatformConfig(filePath, answer); }));
}

}   // namespace client
