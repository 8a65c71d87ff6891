#include "startup/resource_update.h"

#include "engine/assets/resources.h"
#include "engine/assets/text_asset.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/start_up_object.h"
#include "net/dir_client.h"
#include "resources/afile_wrapper.h"
#include "startup/game_update_manager.h"
#include "startup/patcher/expansion_pack_manager.h"
#include "startup/update_message_box.h"

namespace startup {

using namespace engine;
using foundation::EntryPointParam;
using foundation::StartUpObject;
using patch::ErrorCode;

namespace {

std::string NameOf(ErrorCode code)
{
    constexpr const char* names[] = {"OK", "Fail", "Cancel", "Restart"};
    return names[static_cast<int>(code)];
}

}   // namespace

VersionInfo ResourceUpdate::LoadResBaseVersion()
{
    constexpr VersionInfo otherwise{0, 0, 1};
    try {
        const std::string text = foundation::StreamingAssetHelper::ReadFileText(
            StartUpObject::GetResBaseRelativePath() + "/res_base_version.xml");
        pugi::xml_document document;
        std::string value = RequireAttribute(ParseXml(document, text), "value");
        while (std::ranges::count(value, '.') > 2)   // a build number behind the three doesn't count
            value.erase(value.rfind('.'));
        const VersionInfo version = VersionInfo::FromString(value);
        return version.IsValid() ? version : otherwise;
    } catch (const std::runtime_error&) {
        return otherwise;
    }
}

PatcherConfig ResourceUpdate::MakeConfig()
{
    const pugi::xml_node server = foundation::PlatformConfig::GetResourceUpdateConfig();
    const AssetRef<TextAsset> texts = Resources::Load<TextAsset>("patcher/stringtable");
    return {.minimumVersion = GameUpdateManager::Instance().MinimumResourceVersion,
            .resBaseVersion = LoadResBaseVersion(),
            .resBasePath = EntryPointParam::BackupAssetsPath(),
            .resourcePath = EntryPointParam::AssetsPath(),
            .previewPath = resources::AFileWrapper::PreviewDir,
            .cachePath = EntryPointParam::AssetsPath() + "/cache",
            .stringTableContent = texts ? texts->text : "",
            .packext = RequireAttribute(server, "packext"),
            .project = RequireAttribute(server, "project"),
            .address = RequireAttribute(server, "address"),
            .importantlist = RequireAttribute(server, "importantlist"),
            .packdownloadurl = server.attribute("packdownloadurl").value(),
            .newVersionFromDirInfo = net::DirClient::Instance().Info().versionList_str};
}

Job ResourceUpdate::UpdateCoroutine(bool bSkipResourceUpdate)
{
    Patcher& patcher = Patcher::instance();
    const PatcherConfig config = MakeConfig();
    Log::Warning(std::string("previewSwitch = ") + (config.previewSwitch ? "True" : "False") +
                 "url =" + config.address);
    patcher.setup(config, StartUpObject::GetResBaseRelativePath());

    do {
        Log::Message("Start update stages");
        ExpansionPackManager::Instance().Touch();
        co_await RunPatcherStage(&Patcher::startInitResource);
        if (patcher.getErrorCode() != ErrorCode::OK || bSkipResourceUpdate)
            continue;
        Log::Message("expansion dir: " + ExpansionPackManager::Instance().GetDownloadedDir());
        co_await RunPatcherStage(&Patcher::startExpansionPackUpdate);
        if (patcher.getErrorCode() == ErrorCode::OK)
            co_await RunPatcherStage(&Patcher::startAutoUpdate);
    } while (patcher.getErrorCode() == ErrorCode::Restart);

    Log::Warning("patcher.getErrorCode =" + NameOf(patcher.getErrorCode()));
    if (patcher.getLocalVersion().ver1 < patcher.getServerVersion().ver1)
        Frame::Quit();
}

Job ResourceUpdate::RunPatcherStage(bool (Patcher::*start)(ExceptionHandler))
{
    Patcher& patcher = Patcher::instance();
    (patcher.*start)([](const std::exception& error) { Log::Exception(error); });
    do {
        co_await NextFrame();
    } while (patcher.isBusy());

    if (patcher.getErrorCode() != ErrorCode::Fail) {
        Log::Message("Status: " + patcher.getStatusText());
        co_return;
    }
    Log::Error(NameOf(patcher.getErrorCode()));
    Log::Error("Status: " + patcher.getStatusText());
    Log::Error("Error message: " + patcher.getErrorText());
    Frame::Quit(1);
    co_await UpdateMessageBox::Pop(GameUpdateManager::GetString("update failed"), MessageBoxType::None);
}

}   // namespace startup
