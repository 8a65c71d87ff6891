#include "startup/resource_update.h"

#include "engine/assets/resources.h"
#include "engine/assets/text_asset.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/files/text_pieces.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/start_up_object.h"
#include "net/dir_client.h"
#include "patch/patch_lists.h"
#include "resources/afile_wrapper.h"
#include "startup/game_update_manager.h"
#include "startup/patcher/expansion_pack_manager.h"
#include "startup/screens/sleep_control.h"
#include "startup/screens/update_message_box.h"
#include "startup/update_texts.h"

namespace startup {

using foundation::EntryPointParam;
using foundation::StartUpObject;
using patch::ErrorCode;

namespace {

std::string NameOf(ErrorCode code)
{
    constexpr const char* names[] = {"OK", "Fail", "Cancel", "Restart"};
    return names[static_cast<int>(code)];
}

/// The patch engine takes it with a byte-order mark.
std::string PatcherStringTable()
{
    const AssetRef<TextAsset> table = Resources::Load<TextAsset>("patcher/stringtable");
    return std::string(ByteOrderMark).append(table ? WithoutByteOrderMark(table->text) : "");
}

/// Shows the patcher's state on the panel, frame after frame.
class StageProgress
{
public:
    void Show(UIPanelUpdate& panel)
    {
        const Patcher& patcher = Patcher::instance();
        const double progress = patcher.getTotalProgress();
        const std::int64_t total = patcher.getUpdateTotalSize();
        panel.sub_resourceLocalVersion->SetText(patcher.getLocalVersion().ToString());
        panel.sub_resourceNewestVersion->SetText(patcher.getServerVersion().ToString());
        panel.sub_progress->SetValue(static_cast<float>(progress));
        panel.sub_statusText->SetText(patcher.getStatusText());
        if (total <= 0 || patcher.getUpdateStage() != patch::UpdateStage::Update)
            return panel.sub_progressText->SetText("");

        const auto done = Narrow<std::int64_t>(progress * static_cast<double>(total));
        if (Time::SinceStartup() - m_countedAt > 1 && done > m_counted) {
            m_speedText = FormatFileSize(done - m_counted) + "/s";
            m_counted = done;
            m_countedAt = Time::SinceStartup();
        }
        panel.sub_progressText->SetText(FormatProgressSize(done, total) + "   " + m_speedText);
    }

private:
    std::int64_t m_counted = 0;   // bytes
    double m_countedAt = Time::SinceStartup();
    std::string m_speedText;
};

Job RunStage(Handle<UIPanelUpdate> panel, bool (Patcher::*start)(ExceptionHandler), bool& result)
{
    return ResourceUpdate::RunPatcherStage(
        panel, [start] { (Patcher::instance().*start)(LogStageException); }, result);
}

}   // namespace

Job ResourceUpdate::ShowMaintenanceInfo(Handle<UIPanelUpdate> panel, ProgramUpdate::MaintenanceInfo maintenance)
{
    if (!maintenance.status)
        co_return;
    panel->Object().SetActive(false);
    UIPanelMaintenanceInfo& notice = UIPanelMaintenanceInfo::Open();
    UpdateMsgBoxSleepControl::AddSleepControl(notice.Object());
    notice.reason_text->SetText(maintenance.reason);
    co_await Forever();
}

std::string ResourceUpdate::GetResBaseStreamingAssetPath()
{
    return StartUpObject::GetResBaseRelativePath();
}

std::string ResourceUpdate::ReadResBaseVersionText()
{
    const std::string text =
        foundation::StreamingAssetHelper::ReadFileText(GetResBaseStreamingAssetPath() + "/res_base_version.xml");
    pugi::xml_document document;
    return RequireAttribute(ParseXml(document, text), "value");
}

VersionInfo ResourceUpdate::LoadResBaseVersion()
{
    constexpr VersionInfo otherwise{0, 0, 1};
    try {
        const std::optional<VersionInfo> version = ParseVersion(ReadResBaseVersionText());
        return version && version->IsValid() ? *version : otherwise;
    } catch (const std::runtime_error&) {
        return otherwise;
    }
}

PatcherConfig ResourceUpdate::MakeConfig()
{
    const pugi::xml_node server = foundation::PlatformConfig::GetResourceUpdateConfig();
    PatcherConfig config;
    config.minimumVersion = GameUpdateManager::Instance().MinimumResourceVersion;
    config.resBaseVersion = LoadResBaseVersion();
    config.resBaseCanDowngrade = ProgramUpdate::GetResBaseCanDowngrade();
    config.resBasePath = EntryPointParam::BackupAssetsPath();
    config.resourcePath = EntryPointParam::AssetsPath();
    config.previewPath = resources::AFileWrapper::PreviewDir;
    config.cachePath = EntryPointParam::AssetsPath() + "/cache";
    config.stringTableContent = PatcherStringTable();
    config.packext = RequireAttribute(server, "packext");
    config.project = RequireAttribute(server, "project");
    config.address = RequireAttribute(server, "address");
    config.importantlist = RequireAttribute(server, "importantlist");
    config.packdownloadurl = server.attribute("packdownloadurl").value();
    // What came may be a public network's login page: the patcher then fetches the list itself.
    const std::string& versionList = net::DirClient::Instance().GetVersionList();
    if (patch::PatchIndex::ParseNewest(versionList).IsValid())
        config.newVersionFromDirInfo = versionList;
    config.previewSwitch = ProgramUpdate::GetPreviewSwitch();
    if (config.previewSwitch)
        config.address = ProgramUpdate::m_preview_update_addr;
    return config;
}

Job ResourceUpdate::UpdateCoroutine(Handle<UIPanelUpdate> panel, bool bSkipResourceUpdate, bool& result)
{
    Patcher& patcher = Patcher::instance();
    const PatcherConfig config = MakeConfig();
    Log::Warning("previewSwitch = " + ToText(config.previewSwitch) + "url =" + config.address);
    patcher.setup(config, GetResBaseStreamingAssetPath());

    panel->Reset(UIPanelUpdate::Versions::Resources);
    panel->sub_resourceLocalVersion->SetText("");
    panel->sub_resourceNewestVersion->SetText("");
    panel->Object().SetActive(true);

    do {
        Log::Message("Start update stages");
        ExpansionPackManager::Instance().Touch();
        co_await RunStage(panel, &Patcher::startInitResource, result);
        if (patcher.getErrorCode() != ErrorCode::OK || bSkipResourceUpdate)
            continue;
        Log::Message("expansion dir: " + ExpansionPackManager::Instance().GetDownloadedDir());
        co_await RunStage(panel, &Patcher::startExpansionPackUpdate, result);
        if (patcher.getErrorCode() == ErrorCode::OK)
            co_await RunStage(panel, &Patcher::startAutoUpdate, result);
    } while (patcher.getErrorCode() == ErrorCode::Restart);

    Log::Warning("patcher.getErrorCode =" + NameOf(patcher.getErrorCode()));
    if (patcher.getLocalVersion().ver1 < patcher.getServerVersion().ver1)
        co_await QuitClient(1);
}

Job ResourceUpdate::RunPatcherStage(Handle<UIPanelUpdate> panel, std::function<void()> startStage, bool& result)
{
    const Patcher& patcher = Patcher::instance();
    result = false;
    startStage();
    co_await NextFrame();

    // Two idle frames: the stage's last state is seen on the screen.
    StageProgress progress;
    for (int finishCounter = 2; finishCounter > 0;) {
        if (!patcher.isBusy())
            --finishCounter;
        progress.Show(*panel);
        co_await NextFrame();
    }

    if (patcher.getErrorCode() != ErrorCode::Fail) {
        Log::Message("Status: " + patcher.getStatusText());
        result = true;
        co_return;
    }
    Log::Error(NameOf(patcher.getErrorCode()));
    Log::Error("Status: " + patcher.getStatusText());
    Log::Error("Error message: " + patcher.getErrorText());
    co_await UpdateMessageBox::PopForever(GameUpdateManager::GetString("update failed"));
}

}   // namespace startup
