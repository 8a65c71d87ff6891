#include "startup/game_update_manager.h"

#include "engine/assets/resources.h"
#include "engine/assets/text_asset.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "foundation/platform/platform_config.h"
#include "foundation/start_up_object.h"
#include "net/dir_client.h"
#include "net/fetch.h"
#include "startup/resource_update.h"

namespace startup {

using namespace engine;

namespace {

constexpr float indexTimeout = 30;   // seconds

/// Into the directory information. Without it the patch engine tries once more, and tells why it fails.
Job FetchVersionList()
{
    const std::string address = RequireAttribute(foundation::PlatformConfig::GetResourceUpdateConfig(), "address");
    Job fetch = net::Fetch(address + "/version.txt" + net::TimeQuery(), [](const WebRequest& list) {
        net::DirClient::Instance().Info().versionList_str = list.Text();
    });
    const float start = Time::UnscaledNow();
    while (fetch.Step() && Time::UnscaledNow() - start < indexTimeout)
        co_await NextFrame();
}

}   // namespace

/// Lives in the job, which may be ended at any of its waits.
struct GameUpdateManager::Updating
{
    Updating() { s_isUpdating = true; }
    Updating(const Updating&) = delete;
    ~Updating() { s_isUpdating = false; }
};

GameUpdateManager& GameUpdateManager::Instance()
{
    static GameUpdateManager& manager = *new GameUpdateManager;
    return manager;
}

GameUpdateManager::GameUpdateManager()
{
    if (const AssetRef<TextAsset> table = Resources::Load<TextAsset>("launcher/stringtable"))
        m_stringTable.LoadText(table->text);
}

Job GameUpdateManager::UpdateRoutine()
{
    const Updating updating;
    try {
        co_await FetchVersionList();
        co_await ResourceUpdate::UpdateCoroutine(foundation::StartUpObject::IsNoResourceUpdate());
    } catch (const std::exception& error) {   // a configuration that lacks something
        Log::Exception(error);
        Frame::Quit(1);
    }
    if (Frame::IsQuitting())
        co_await Forever();
}

bool GameUpdateManager::NeedConfirmWirelessDownloading(bool& canDownload) const
{
    const Answer answer = m_wirelessDownloadingConfirmed;
    canDownload = answer != Answer::No;
    return answer == Answer::None && foundation::EntryPointCache::IsWirelessNetwork;
}

void GameUpdateManager::SetConfirmWirelessDownloadingResult(bool canDownload)
{
    m_wirelessDownloadingConfirmed = canDownload ? Answer::Yes : Answer::No;
}

bool GameUpdateManager::IsProcessJustResumed()
{
    return foundation::EntryPointCache::IsJustResumed();
}

}   // namespace startup
