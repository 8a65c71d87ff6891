#include "startup/game_update_manager.h"

#include "engine/assets/asset_library.h"
#include "engine/assets/resources.h"
#include "engine/assets/text_asset.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/files/file.h"
#include "engine/files/text_pieces.h"
#include "foundation/start_up_object.h"
#include "native/commits.h"
#include "startup/assets_folder.h"
#include "startup/audio_update.h"
#include "startup/resource_update.h"
#include "startup/screens/ec_update_ui_manager.h"
#include "startup/screens/sleep_control.h"
#include "startup/screens/update_message_box.h"
#include "startup/sdk/publisher_sdk.h"
#include "startup/update_texts.h"

namespace startup {

using foundation::StartUpObject;
using script::EntryPointSettings;

namespace {

/// To the publisher's event log.
void ReportEvent(const char* eventName, const char* objectName)
{
    ZVSDKPlatform::GetSdkInterface().LogOnEventCustomize(eventName, objectName);
}

/// Throws when the text has none.
int MiddleNumber(std::string_view version)
{
    return ParseInt(SplitText(version, '.').at(1)).value();
}

/// Of the patcher's version file, whose second line is "res:1.5.3". Throws when it has none.
int PatchedMiddleNumber(std::string_view text)
{
    return text.empty() ? 0 : MiddleNumber(SplitText(SplitText(text, '\n').at(1), ':').at(1));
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
    const bool skipsProgram = EntryPointSettings::NoProgramUpdate;
    const Handle<UIPanelUpdate> panel = &UIPanelUpdate::Open();

    ReportEvent("gameupdate", "download addr url");
    auto programResult = ProgramUpdate::ProgramsUpdateRetcode::NotSuccess;
    co_await ProgramUpdate::GetDirInfoCoroutine(panel, programResult);

    ReportEvent("ProgramUpdate", "doing");
    ProgramUpdate::MaintenanceInfo maintenance;
    if (!skipsProgram)
        co_await ProgramUpdate::UpdateCoroutine(panel, programResult, maintenance);
    co_await ResourceUpdate::ShowMaintenanceInfo(panel, maintenance);

    DeletePersistentDataIfNecessary();

    ReportEvent("ResourceUpdate", "begin");
    bool stageResult = false;
    co_await ResourceUpdate::UpdateCoroutine(panel, StartUpObject::IsNoResourceUpdate(), stageResult);

    ReportEvent("AudioUpdate", "begin");
    co_await AudioUpdate::UpdateCoroutine(panel, EntryPointSettings::NoAudioUpdate);

    ECUpdateUIManagerInstance::Value().Destroy();
    AssetLibrary::Sweep();
    ReportEvent("GameUpdate", "Finish");
}

bool GameUpdateManager::IsWorking()
{
    return s_isUpdating && !Scene::FindComponent<UpdateMsgBoxSleepControl>();   // all dialogs but the panel have one
}

void GameUpdateManager::DeletePersistentDataIfNecessary()
{
    const std::string versionFile = foundation::EntryPointParam::AssetsPath() + native::VersionFilePath;
    if (StartUpObject::IsNoResourceUpdate() || !File::Exists(versionFile))
        return;
    try {
        if (MiddleNumber(ResourceUpdate::ReadResBaseVersionText()) != PatchedMiddleNumber(File::ReadAll(versionFile)))
            EmptyAssetsFolder();
    } catch (const std::exception&) {   // the patcher's first stage copes with what is left
    }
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

Job GameUpdateManager::ConfirmWirelessDownloading(bool& result) const
{
    if (NeedConfirmWirelessDownloading(result))
        co_await UpdateMessageBox::Ask(m_stringTable["confirm download via wireless network"], result);
}

bool GameUpdateManager::IsProcessJustResumed()
{
    return foundation::EntryPointCache::IsJustResumed();
}

std::string Translate(std::string_view origin)
{
    return GameUpdateManager::Instance().StringTable()[origin];
}

Job QuitClient(int exitCode)
{
    Frame::Quit(exitCode);
    co_await Forever();
}

}   // namespace startup
