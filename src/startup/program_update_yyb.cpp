#include "startup/program_update_yyb.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/device/android.h"
#include "startup/game_update_manager.h"
#include "startup/screens/update_choose_box.h"
#include "startup/screens/update_message_box.h"
#include "startup/update_texts.h"

#include <algorithm>
#include <array>
#include <sstream>

namespace startup {

namespace {

constexpr float storeCheckTimeout = 10;   // seconds

void CallAppStore(const char* logLine, const char* method, std::vector<Value> arguments = {})
{
    ProgramUpdateYYB::Init();
    Log::Message(logLine);
    Android::Call({"com.appstore.msdk.api.WGPlatform", method, std::move(arguments)});
}

/// The text of a child, or the decimal number in it. Throws when there is none.
template <class T>
T ReadStoreValue(pugi::xml_node root, const char* tag)
{
    const pugi::xml_node child = root.child(tag);
    if (!child)
        throw std::runtime_error(std::string("the element ") + tag + " is missing");
    if constexpr (std::is_same_v<T, std::string>) {
        return child.child_value();
    } else {
        std::istringstream text(child.child_value());
        T number = 0;
        if (!(text >> number) || !(text >> std::ws).eof())
            throw std::runtime_error(std::string("a number was expected in the element ") + tag);
        return number;
    }
}

/// Calls the handler with the children named by `tags`. It is a copy, since a handler may empty its own slot.
template <class... T>
void DeliverStoreMessage(const std::string& entryPoint, const std::string& xml, std::function<void(T...)> handler,
                         const std::array<const char*, sizeof...(T)>& tags)
{
    Log::Message(entryPoint + ": " + xml);
    std::tuple<T...> values;
    try {
        pugi::xml_document document;
        const pugi::xml_node root = ParseXml(document, xml);
        std::size_t next = 0;
        std::apply([&](T&... value) { ((value = ReadStoreValue<T>(root, tags[next++])), ...); }, values);
    } catch (const std::runtime_error& error) {
        Log::Error(entryPoint + ": " + error.what());
        return;
    }
    if (handler)
        std::apply(handler, std::move(values));
}

/// Shows the SDK's download on the panel. The handlers share it with their job, which may be stopped before they go.
struct StoreDownload
{
    void Show(const char* status, float progress, const std::string& sizes) const
    {
        if (!panel)
            return;
        panel->sub_statusText->SetText(GameUpdateManager::GetString(status));
        panel->sub_progress->SetValue(progress);
        panel->sub_progressText->SetText(sizes);
    }

    void OnProgress(const char* status, std::int64_t received, std::int64_t total) const
    {
        Show(status, static_cast<float>(received) / std::max(static_cast<float>(total), 1.0f),
             FormatProgressSize(received, total));
    }

    void OnState(const std::string& download, int state, int errorCode, const std::string& errorMsg)
    {
        if (state == ProgramUpdateYYB::DownloadSDKTaskState_SUCCEED) {
            Show("waiting for finish install", 1, "");
        } else if (state == ProgramUpdateYYB::DownloadSDKTaskState_FAILED) {
            Log::Warning(download + " failed, state=" + ToText(state) + ", errorCode=" + ToText(errorCode) +
                         ", errorMsg=" + errorMsg);
            ProgramUpdateYYB::Instance().CleanupCallbacks();
            failure = errorMsg.empty() ? GameUpdateManager::GetString("update failed")
                                       : FillText(GameUpdateManager::GetString("download error: {0}"), errorMsg);
        }
    }

    Handle<UIPanelUpdate> panel;
    std::optional<std::string> failure;   // the text for the player
};

}   // namespace

void ProgramUpdateYYB::Describe(ClassRecord<ProgramUpdateYYB>& c)
{
    c.Method("OnCheckNeedUpdateInfo", &ProgramUpdateYYB::OnCheckNeedUpdateInfo);
    c.Method("OnDownloadAppProgressChanged", &ProgramUpdateYYB::OnDownloadAppProgressChanged);
    c.Method("OnDownloadAppStateChanged", &ProgramUpdateYYB::OnDownloadAppStateChanged);
    c.Method("OnDownloadYYBProgressChanged", &ProgramUpdateYYB::OnDownloadYYBProgressChanged);
    c.Method("OnDownloadYYBStateChanged", &ProgramUpdateYYB::OnDownloadYYBStateChanged);
}

void ProgramUpdateYYB::Init()
{
    if (!ms_instance)
        ms_instance = &GameObject::Create("ProgramUpdateYYB").Add<ProgramUpdateYYB>();
}

ProgramUpdateYYB& ProgramUpdateYYB::Instance()
{
    Init();
    return *ms_instance;
}

void ProgramUpdateYYB::CheckNeedUpdate()
{
    CallAppStore("CheckNeedUpdate", "WGCheckNeedUpdate");
}

void ProgramUpdateYYB::StartCommonUpdate()
{
    CallAppStore("StartCommonUpdate", "WGStartSaveUpdate", {false});
}

void ProgramUpdateYYB::StartSaveUpdate()
{
    CallAppStore("StartSaveUpdate", "WGStartSaveUpdate", {true});
}

Job ProgramUpdateYYB::UpdateCoroutine(VersionParam /*param*/, Handle<UIPanelUpdate> panel, Retcode& result)
{
    Log::Message("UpdateCoroutine");
    co_await UpdateCoroutineInner(panel, result);
    Instance().CleanupCallbacks();
}

Job ProgramUpdateYYB::UpdateCoroutineInner(Handle<UIPanelUpdate> panel, Retcode& result)
{
    using Style = UpdateChooseBox::YYBUpdateStyle;

    result = Retcode::NotSuccess;
    std::optional<UpdateInfo> check;
    co_await CheckNeedUpdateCoroutine(storeCheckTimeout, check);
    if (!check) {
        Log::Warning("CheckNeedUpdate timeout");
        co_await UpdateMessageBox::PopForever(GameUpdateManager::GetString("update failed"));
    }
    Log::Message("CheckNeedUpdate success");
    if (check->updateMethod == UpdateMethod_NoUpdate) {
        Log::Warning("No Update Available");
        co_await UpdateMessageBox::PopForever(GameUpdateManager::GetString("no update available"));
    }

    Style style = Style::None;
    co_await UpdateChooseBox::ChooseYYBUpdateStyle(style);
    bool mayDownload = false;
    if (style == Style::InGame)
        co_await GameUpdateManager::Instance().ConfirmWirelessDownloading(mayDownload);

    if (style == Style::PopYYB) {
        StartSaveUpdate();
    } else if (mayDownload) {
        StartCommonUpdate();
    } else {
        result = Retcode::Fail;
        co_return;
    }
    co_await ShowProgressCoroutine(panel);
}

Job ProgramUpdateYYB::PopYYBCoroutine(VersionParam /*param*/, Handle<UIPanelUpdate> panel, Retcode& result)
{
    Log::Message("PopYYBCoroutine");
    co_await PopYYBCoroutineInner(panel, result);
    Instance().CleanupCallbacks();
}

Job ProgramUpdateYYB::PopYYBCoroutineInner(Handle<UIPanelUpdate> panel, Retcode& result)
{
    result = Retcode::NotSuccess;
    StartSaveUpdate();
    co_await ShowProgressCoroutine(panel);
}

Job ProgramUpdateYYB::CheckNeedUpdateCoroutine(float timeout, std::optional<UpdateInfo>& result)
{
    result.reset();
    CheckNeedUpdate();
    // In time: messages come at the start of a later frame.
    const auto answer = std::make_shared<std::optional<UpdateInfo>>();
    Instance().m_OnCheckNeedUpdateInfoEvent = [answer](auto... values) { *answer = UpdateInfo{std::move(values)...}; };

    const double start = Time::SinceStartup();
    while (!*answer && Time::SinceStartup() - start <= timeout)
        co_await NextFrame();
    result = *answer;
    if (!result)
        Instance().m_OnCheckNeedUpdateInfoEvent = nullptr;
}

Job ProgramUpdateYYB::ShowProgressCoroutine(Handle<UIPanelUpdate> panel)
{
    if (panel)
        panel->sub_statusText->SetText(GameUpdateManager::GetString("preparing to update"));
    const auto download = std::make_shared<StoreDownload>();
    download->panel = panel;

    ProgramUpdateYYB& receiver = Instance();
    receiver.m_OnDownloadAppStateChangedEvent = [download](int state, int errorCode, const std::string& errorMsg) {
        download->OnState("DownloadApp", state, errorCode, errorMsg);
    };
    receiver.m_OnDownloadYYBStateChangedEvent = [download](const std::string&, int state, int errorCode,
                                                           const std::string& errorMsg) {
        download->OnState("DownloadYYB", state, errorCode, errorMsg);
    };
    receiver.m_OnDownloadAppProgressChangedEvent = [download](Bytes received, Bytes total) {
        download->OnProgress("downloading installer", received, total);
    };
    receiver.m_OnDownloadYYBProgressChangedEvent = [download](const std::string&, Bytes received, Bytes total) {
        download->OnProgress("downloading yyb", received, total);
    };

    while (!download->failure)
        co_await NextFrame();
    co_await UpdateMessageBox::PopForever(*download->failure);
}

void ProgramUpdateYYB::OnCheckNeedUpdateInfo(const std::string& xml)
{
    DeliverStoreMessage("OnCheckNeedUpdateInfo", xml, m_OnCheckNeedUpdateInfoEvent,
                        {"newApkSize", "newFeature", "patchSize", "status", "updateDownloadUrl", "updateMethod"});
}

void ProgramUpdateYYB::OnDownloadAppProgressChanged(const std::string& xml)
{
    DeliverStoreMessage("OnDownloadAppProgressChanged", xml, m_OnDownloadAppProgressChangedEvent,
                        {"receiveDataLen", "totalDataLen"});
}

void ProgramUpdateYYB::OnDownloadAppStateChanged(const std::string& xml)
{
    DeliverStoreMessage("OnDownloadAppStateChanged", xml, m_OnDownloadAppStateChangedEvent,
                        {"state", "errorCode", "errorMsg"});
}

void ProgramUpdateYYB::OnDownloadYYBProgressChanged(const std::string& xml)
{
    DeliverStoreMessage("OnDownloadYYBProgressChanged", xml, m_OnDownloadYYBProgressChangedEvent,
                        {"url", "receiveDataLen", "totalDataLen"});
}

void ProgramUpdateYYB::OnDownloadYYBStateChanged(const std::string& xml)
{
    DeliverStoreMessage("OnDownloadYYBStateChanged", xml, m_OnDownloadYYBStateChangedEvent,
                        {"url", "state", "errorCode", "errorMsg"});
}

void ProgramUpdateYYB::CleanupCallbacks()
{
    m_OnCheckNeedUpdateInfoEvent = nullptr;
    m_OnDownloadAppProgressChangedEvent = nullptr;
    m_OnDownloadAppStateChangedEvent = nullptr;
    m_OnDownloadYYBProgressChangedEvent = nullptr;
    m_OnDownloadYYBStateChangedEvent = nullptr;
}

}   // namespace startup
