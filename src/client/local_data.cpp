#include "client/entry_point.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/web/web_request.h"
#include "net/fetch.h"
#include "startup/assets_folder.h"
#include "startup/game_update_manager.h"
#include "startup/screens/update_message_box.h"
#include "startup/startup.h"

// What the start-up object deletes from the client's files, and what it fetches into them.
namespace client {

namespace {

Job ConfirmRecoveryComplete()
{
    co_await startup::UpdateMessageBox::Pop(startup::GameUpdateManager::GetString("recovery complete"),
                                            startup::MessageBoxType::OK);
    Frame::Quit();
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

void EntryPoint::RecoveryClient()
{
    startup::RequireOwnAssetsFolder();
    // An update that went on would record files as installed which are deleted here.
    m_sequence.Stop();
    startup::ReleaseUpdates();
    try {
        startup::EmptyAssetsFolder();
    } catch (...) {
        Frame::Quit(1);   // nothing is left that could bring the player on
        throw;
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
