/*
 * Decides at startup whether the installed program must be replaced, and carries the replacement
 * out. GetDirInfoCoroutine asks the server until DirClient holds a readable version document;
 * UpdateCoroutine relies on that, compares versions, gets the player's consent and lets
 * UpdateProgram pick the method the document names. Installing goes through the Launcher, whose
 * state is polled once a frame. The jobs answer through references, so the caller's variables must
 * live until the job ends. Results start as NotSuccess, which is also what remains when no update
 * is needed.
 */
#include "startup/program_update.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/files/file.h"
#include "engine/files/text.h"
#include "engine/render/output/open_url.h"
#include "foundation/platform/platform_config.h"
#include "foundation/start_up_object.h"
#include "net/dir_client.h"
#include "startup/game_update_manager.h"
#include "startup/patcher/launcher.h"
#include "startup/program_update_yyb.h"
#include "startup/resource_update.h"
#include "startup/screens/update_choose_box.h"
#include "startup/screens/update_message_box.h"
#include "startup/update_texts.h"
#include "startup/web_client.h"

namespace startup {

using foundation::EntryPointParam;
using foundation::PlatformConfig;
using net::DirClient;

namespace {

constexpr double dirInfoTimeout = 10;   // seconds

// The document's share of what an update needs. The newest version number is not in it:
// UpdateCoroutine fills that in from the version list.
struct VersionDocument
{
    ProgramUpdate::MaintenanceInfo maintenance;
    ProgramUpdate::VersionParam param;
};

// pugixml returns an empty node for a missing child, and reading on from it would quietly give
// empty values. This turns the gap into an XmlError that names both elements.
pugi::xml_node RequireElement(pugi::xml_node parent, const char* name)
{
    if (const pugi::xml_node element = parent.child(name))
        return element;
    throw XmlError(std::string("the element <") + name + "> is missing in <" + parent.name() + ">", false);
}

/// The one that DirClient has. Throws XmlError.
VersionDocument ReadVersionDocument()
{
    // The nodes point into this document and die with it, so the result must hold copies.
    pugi::xml_document document;
    const pugi::xml_node root = ParseXml(document, DirClient::Instance().GetVersion());
    const pugi::xml_node maintenance = RequireElement(root, "maintenance");
    VersionDocument read;
    // Only the exact text "true" switches maintenance on; "True" or "1" count as off.
    read.maintenance.status = RequireAttribute(maintenance, "status") == "true";
    read.maintenance.reason = RequireAttribute(maintenance, "reason");
    read.param = ProgramUpdate::parseVersionXml(root);
    return read;
}

/// Whether a version document has come. Drops anything else, such as the login page of a public network.
bool HasSoundDirInfo()
{
    if (!DirClient::Instance().HasGotInfo())
        return false;
    try {
        // Parsed just to see whether it throws. UpdateCoroutine reads the document again when it
        // needs the values.
        ReadVersionDocument();
        return true;
    } catch (const XmlError& error) {
        Log::Warning(std::string("version.xml is no version document: ") + error.what());
        // Without this, HasGotInfo would stay true, and the next RequestDirInfo could return on
        // the rejected text instead of waiting for a new one.
        DirClient::Instance().ClearGotInfo();
        return false;
    }
}

Job RequestDirInfo(std::string address)
{
    DirClient::Instance().RequestHttpVersion(address);
    // A timeout ends the job normally after a log line; the caller learns the outcome from
    // HasSoundDirInfo. The request is not withdrawn, so its answer may still arrive later.
    const double start = Time::SinceStartup();
    while (!DirClient::Instance().HasGotInfo()) {
        if (Time::SinceStartup() - start > dirInfoTimeout) {
            Log::Warning("RequestHttpVersion get dir info time out");
            co_return;
        }
        co_await NextFrame();
    }
}

/// Shows the launcher's state on the panel, frame after frame.
class InstallProgress
{
public:
    void Show(UIPanelUpdate& panel)
    {
        const Launcher& launcher = Launcher::instance();
        const double progress = launcher.getTotalProgress();
        const std::int64_t total = launcher.getUpdateTotalSize();
        panel.sub_statusText->SetText(launcher.getStatusText());
        panel.sub_progress->SetValue(static_cast<float>(progress));
        // Without a total there is nothing to measure against, so the size text stays blank while
        // status and bar are still shown.
        if (total <= 0)
            return panel.sub_progressText->SetText("");

        // The launcher gives a share, not a byte count: 0.25 of 200 bytes makes 50.
        const auto done = Narrow<std::int64_t>(progress * static_cast<double>(total));
        // Sampled a little over a second apart, so the bytes gained serve as the speed without a
        // division: from 1000 to 5000 shows 4000 a second. Between samples the last speed stays,
        // which keeps the text from flickering.
        if (Time::SinceStartup() - m_countedAt > 1) {
            m_speed = std::max<std::int64_t>(done - m_counted, 0);   // a second try may begin further back
            m_counted = done;
            m_countedAt = Time::SinceStartup();
        }
        panel.sub_progressText->SetText(FormatProgressSize(done, total) + "   " + FormatFileSize(m_speed) + "/s");
    }

private:
    std::int64_t m_counted = 0;   // bytes
    // Counting starts when the object is made, so the speed reads 0 for the first second.
    double m_countedAt = Time::SinceStartup();
    std::int64_t m_speed = 0;   // bytes a second
};

void ConfigureLauncher(const ProgramUpdate::VersionParam& param)
{
    // Must run before startInstall, and after UpdateCoroutine has set newestVersion, which becomes
    // the target here.
    Launcher::instance().init({.resourcePath = EntryPointParam::AssetsPath(),
                               .stringTable = GameUpdateManager::Instance().StringTable(),
                               .targetVersion = param.newestVersion,
                               .packAddress = param.updateUrl,
                               .packMd5 = param.updateMd5.value_or(""),
                               .tempDir = ProgramUpdate::makeLauncherTempDir()});
}

// Reacts to the launcher states that need the player or end the client. Other codes fall through,
// and InstallCoroutine simply polls again on the next frame.
Job AnswerLauncher(Launcher::ErrorCode code)
{
    if (code == Launcher::ErrorCode::NoSpace) {
        co_await UpdateMessageBox::Pop(GameUpdateManager::GetString("no disk space"), MessageBoxType::None);
    } else if (code == Launcher::ErrorCode::DownloadFailed) {
        // Starts as a refusal, so the client quits unless the box sets it to true.
        bool triesAgain = false;
        co_await UpdateMessageBox::Ask(Translate("download failed try again?"), triesAgain);
        if (!triesAgain)
            co_await QuitClient();
        // Uses the configuration of the first start; init is not called again.
        Launcher::instance().startInstall(LogStageException);
    } else if (code == Launcher::ErrorCode::Installing) {
        // Windows ends the client at this point. Elsewhere, which InstallCoroutine narrows to
        // Android, it stays behind a box.
        if (Device::platform == PlatformKind::Windows)
            co_await QuitClient();
        co_await UpdateMessageBox::Pop(GameUpdateManager::GetString("waiting for finish install"),
                                       MessageBoxType::None);
    }
}

}   // namespace

Job ProgramUpdate::GetDirInfoCoroutine(Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result)
{
    // Set before the first wait, so the caller never reads a stale value from an earlier run.
    result = ProgramsUpdateRetcode::NotSuccess;
    panel->Reset(UIPanelUpdate::Versions::None);
    const std::string address = RequireAttribute(PlatformConfig::GetConfig("resource_update"), "address");
    panel->sub_statusText->SetText(Translate("checking for update"));

    // There is no way out without a sound document: each failure shows a box and then asks the
    // server again. An exception is the one other end.
    for (;;) {
        co_await RequestDirInfo(address);
        if (HasSoundDirInfo())
            break;
        co_await UpdateMessageBox::Pop(Translate("failed to check for update. click confirm to retry"),
                                       MessageBoxType::OK);
        if (HasSoundDirInfo())   // a slow server's answer came while the box was shown
            break;
    }
    result = ProgramsUpdateRetcode::Success;
}

Job ProgramUpdate::UpdateCoroutine(Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result,
                                   MaintenanceInfo& maintenance)
{
    // Both outputs are reset first, because maintenance gets its real value only after the
    // document has been read and would otherwise keep old data.
    result = ProgramsUpdateRetcode::NotSuccess;
    maintenance = {};
    panel->Reset(UIPanelUpdate::Versions::Program);
    panel->sub_statusText->SetText(Translate("checking for update"));

    const patch::VersionInfo local = ResourceUpdate::LoadResBaseVersion();
    const patch::VersionInfo newest = GetNewestVersion();
    panel->sub_programLocalVersion->SetText(local.ToString());
    panel->sub_programNewestVersion->SetText(newest.ToString());

    VersionDocument document = ReadVersionDocument();
    maintenance = document.maintenance;
    VersionParam& param = document.param;
    // Taken from the version list, as parseVersionXml leaves it unset. The launcher's target and
    // the cleaning of its folder depend on it.
    param.newestVersion = newest.ver1;
    // Stored before the comparison below, so it also applies when the program itself is up to
    // date.
    GameUpdateManager::Instance().MinimumResourceVersion = patch::VersionInfo::FromString(param.minimumResourceVersion);

    // Only the first number decides: with 3 here and 3 on the server the job ends, whatever the
    // other parts say, while 3 against 4 goes on to the update.
    if (local.ver1 >= newest.ver1) {
        Launcher::instance().ClearTempDir(makeLauncherTempDir());
        co_return;
    }
    Launcher::instance().ClearTempDir(param.newestVersion, makeLauncherTempDir());
    Log::Message("has new version: " + std::to_string(param.newestVersion));

    const std::string title = FillText(Translate("newest version is {0}"), newest.ToString());
    // Asks until the player agrees; declining only brings the box back.
    for (bool agrees = false; !agrees;)
        co_await UpdateChooseBox::ChooseWhetherUpdate(title, param.newestVersionContent, agrees);

    co_await UpdateProgram(param, panel, result);
    // Only Fail is announced. Any other result goes back to the caller as it is.
    if (result == ProgramsUpdateRetcode::Fail) {
        Log::Message("UpdateCoroutine failed");
        co_await UpdateMessageBox::PopForever(Translate("update failed"));
    }
}

// Picks the way to update by the method's name. The parameters come by value because a coroutine
// outlives the call that starts it, and its frame must own them.
Job ProgramUpdate::UpdateProgram(VersionParam param, Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result)
{
    result = ProgramsUpdateRetcode::NotSuccess;
    if (param.updateMethod == "install") {
        co_await InstallCoroutine(param, panel, result);
    } else if (param.updateMethod == "open_url") {
        OpenUrl(param.updateUrl);
        co_await UpdateMessageBox::PopForever(Translate("waiting for finish update"));
    } else if (param.updateMethod == "yyb") {
        co_await ProgramUpdateYYB::UpdateCoroutine(param, panel, result);
    } else if (param.updateMethod == "pop_yyb") {
        co_await ProgramUpdateYYB::PopYYBCoroutine(param, panel, result);
    } else if (param.updateMethod == "msg") {
        // This method has no address: the url attribute holds the text to show.
        co_await UpdateMessageBox::PopForever(param.updateUrl);
    } else {
        // parseVersionXml accepts any method name, so an unknown one gets past HasSoundDirInfo and
        // is first noticed here.
        throw std::runtime_error("unsupported program_update method: " + param.updateMethod);
    }
}

Job ProgramUpdate::InstallCoroutine(VersionParam param, Handle<UIPanelUpdate> panel, ProgramsUpdateRetcode& result)
{
    result = ProgramsUpdateRetcode::NotSuccess;
    // Fail makes UpdateCoroutine follow this box with its own failure message.
    if (Device::platform != PlatformKind::Windows && Device::platform != PlatformKind::Android) {
        panel->sub_statusText->SetText(Translate("auto update not supported"));
        co_await UpdateMessageBox::Pop(Translate("auto update not supported, please update manually"),
                                       MessageBoxType::OK);
        result = ProgramsUpdateRetcode::Fail;
        co_return;
    }

    co_await NextFrame();
    ConfigureLauncher(param);
    Launcher::instance().startInstall(LogStageException);
    // The loop has no exit of its own, so on these two platforms the job never reaches a result;
    // it goes on until the client quits or something throws.
    for (InstallProgress progress;;) {
        const Launcher::ErrorCode code = Launcher::instance().getErrorCode();   // first: a box stands over final texts
        progress.Show(*panel);
        // The progress display stands still while a box is awaited here.
        co_await AnswerLauncher(code);
        co_await NextFrame();
    }
}

// Reads the first line of the list, after its first slash if it has one: "abc/1.2.3" gives 1.2.3,
// and a plain "1.2.3" is parsed whole. A line that can't be parsed, such as an empty one, gives a
// default VersionInfo instead of an error.
patch::VersionInfo ProgramUpdate::GetNewestVersion()
{
    const std::string_view list = DirClient::Instance().GetVersionList();
    const std::string_view line = list.substr(0, list.find('\n'));
    const std::size_t slash = line.find('/');
    return ParseVersion(slash == std::string_view::npos ? line : line.substr(slash + 1)).value_or(patch::VersionInfo());
}

// The method and the description are required and throw when missing, which is how HasSoundDirInfo
// rejects foreign pages. The url may be absent and is then empty.
ProgramUpdate::VersionParam ProgramUpdate::parseVersionXml(pugi::xml_node root)
{
    const pugi::xml_node update = RequireElement(root, "update");
    VersionParam param;
    param.minimumResourceVersion = "0.0.1";
    param.updateMethod = RequireAttribute(update, "method");
    param.updateUrl = update.attribute("url").value();
    // Left without a value when the attribute is absent, so that absent and empty remain distinct
    // until ConfigureLauncher.
    if (const pugi::xml_attribute md5 = update.attribute("md5"))
        param.updateMd5 = md5.value();
    param.newestVersionContent = RequireAttribute(RequireElement(root, "description"), "content");
    return param;
}

void ProgramUpdate::OpenUrl(const std::string& url)
{
    engine::OpenUrl(url);
}

// Shared by the launcher's configuration and both cleaning calls; if they used different paths,
// old downloads would never be removed.
std::string ProgramUpdate::makeLauncherTempDir()
{
    return EntryPointParam::AssetsPath() + "/temp/launcher";
}

Job ProgramUpdate::GetProgramNewestVersionInfo(std::optional<std::string>& text)
{
    // Cleared first, so an unsupported method, which throws, leaves no old text behind.
    text.reset();
    const pugi::xml_node config = PlatformConfig::GetConfig("program_get_version");
    const std::string method = RequireAttribute(config, "method");
    if (method != "get_by_url")
        throw std::runtime_error("unsupported program_get_version method: " + method);
    co_await GetProgramVersionByUrl(RequireAttribute(config, "url"), text);
}

Job ProgramUpdate::GetProgramVersionByUrl(std::string url, std::optional<std::string>& text)
{
    text.reset();
    const WebClientWithTimeout client{.Timeout = 30'000};
    DownloadState state;
    // A random parameter makes each address new, so a cache on the way has no stored answer for
    // it.
    co_await client.Download(patch::Utility::AddRandomParamToUrl(url), state);
    // A failed download is logged and not thrown; the caller recognises it by the text having no
    // value.
    if (state.exception)
        Log::Warning("Failed to download version file: " + url + " " + *state.exception);
    else
        text = DecodeText(state.result);
}

Job ProgramUpdate::GetDirInfoLoopCoroutine(std::string /*address*/, int /*port*/)
{
    co_return;
}

void ProgramUpdate::SetPreviewSwitch(bool isOn)
{
    try {
        const std::string folder = EntryPointParam::AssetsPath() + "/UserData";
        // The folder must exist before the file can be written into it. If either step fails, the
        // error is logged and the caller is not told.
        Folder::Create(folder);
        File::Write(folder + "/previewswitch", isOn ? "true" : "false");
    } catch (const std::system_error& error) {
        Log::Warning(std::string("the preview switch: ") + error.what());
    }
}

}   // namespace startup
