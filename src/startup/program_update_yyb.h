#pragma once

#include "startup/program_update.h"

#include <functional>

namespace startup {

/// Updates the program through the app store's SDK: the methods "yyb" and "pop_yyb" of the version document. The SDK
/// answers with messages to the object of this name, each an XML text whose root has one child for every value:
///
///     <data><receiveDataLen>512</receiveDataLen><totalDataLen>2048</totalDataLen></data>
///
/// Main thread only. What a job takes by reference must outlive it.
class ProgramUpdateYYB final : public Component
{
public:
    using VersionParam = ProgramUpdate::VersionParam;
    using Retcode = ProgramUpdate::ProgramsUpdateRetcode;

    /// The `status` and the `updateMethod` of a check.
    enum TMSelfUpdateSDKUpdateInfo
    {
        STATUS_OK = 0,
        STATUS_CHECKUPDATE_FAILURE = 1,
        STATUS_CHECKUPDATE_RESPONSE_IS_NULL = 2,
        UpdateMethod_NoUpdate = 0,
        UpdateMethod_Normal = 1,
        UpdateMethod_ByPatch = 2
    };
    /// The `state` of a download, and whether the app store is installed.
    enum TMAssistantDownloadSDKTaskState
    {
        DownloadSDKTaskState_WAITING = 1,
        DownloadSDKTaskState_DOWNLOADING = 2,
        DownloadSDKTaskState_PAUSED = 3,
        DownloadSDKTaskState_SUCCEED = 4,
        DownloadSDKTaskState_FAILED = 5,
        DownloadSDKTaskState_DELETE = 6,
        ALREADY_INSTALLED = 0,
        UN_INSTALLED = 1,
        LOWWER_VERSION_INSTALLED = 2
    };

    /// The SDK's answer to a check. Sizes are bytes.
    struct UpdateInfo
    {
        std::int64_t newApkSize = 0;
        std::string newFeature;
        std::int64_t patchSize = 0;
        int status = STATUS_OK;
        std::string updateDownloadUrl;
        int updateMethod = UpdateMethod_NoUpdate;
    };

    static void Describe(ClassRecord<ProgramUpdateYYB>& c);

    /// Makes the object, at first and again when a scene load has ended it.
    static void Init();
    static ProgramUpdateYYB& Instance();

    // The calls into the SDK; their answers come as messages.
    static void CheckNeedUpdate();
    /// The game downloads the installer.
    static void StartCommonUpdate();
    /// The app store does.
    static void StartSaveUpdate();

    /// "yyb": checks for an update, lets the player choose its style, and shows its progress. Ends only with Fail, when
    /// the player declines the mobile network.
    static Job UpdateCoroutine(VersionParam param, Handle<UIPanelUpdate> panel, Retcode& result);
    /// "pop_yyb": starts the app store's update at once, and shows its progress. Never ends.
    static Job PopYYBCoroutine(VersionParam param, Handle<UIPanelUpdate> panel, Retcode& result);
    /// `result` is none when no answer came within `timeout`, seconds of real time.
    static Job CheckNeedUpdateCoroutine(float timeout, std::optional<UpdateInfo>& result);

    // The entry points. Each logs its text and calls its handler; a malformed text is logged as an error and dropped.
    void OnCheckNeedUpdateInfo(const std::string& xml);
    void OnDownloadAppProgressChanged(const std::string& xml);
    void OnDownloadAppStateChanged(const std::string& xml);
    void OnDownloadYYBProgressChanged(const std::string& xml);
    void OnDownloadYYBStateChanged(const std::string& xml);

    /// Empties all five handlers.
    void CleanupCallbacks();

private:
    using Bytes = std::int64_t;
    using OnCheckNeedUpdateInfoDelegate =
        std::function<void(Bytes newApkSize, std::string newFeature, Bytes patchSize, int status,
                           std::string updateDownloadUrl, int updateMethod)>;
    using OnDownloadAppProgressChangedDelegate = std::function<void(Bytes receiveDataLen, Bytes totalDataLen)>;
    using OnDownloadAppStateChangedDelegate = std::function<void(int state, int errorCode, std::string errorMsg)>;
    using OnDownloadYYBProgressChangedDelegate =
        std::function<void(std::string url, Bytes receiveDataLen, Bytes totalDataLen)>;
    using OnDownloadYYBStateChangedDelegate =
        std::function<void(std::string url, int state, int errorCode, std::string errorMsg)>;

    // The jobs are static: a scene load may end the component while they wait.
    static Job UpdateCoroutineInner(Handle<UIPanelUpdate> panel, Retcode& result);
    static Job PopYYBCoroutineInner(Handle<UIPanelUpdate> panel, Retcode& result);
    /// Never ends: after a download the installation takes over, after a failure its box stays.
    static Job ShowProgressCoroutine(Handle<UIPanelUpdate> panel);

    inline static Handle<ProgramUpdateYYB> ms_instance;

    OnCheckNeedUpdateInfoDelegate m_OnCheckNeedUpdateInfoEvent;
    OnDownloadAppProgressChangedDelegate m_OnDownloadAppProgressChangedEvent;
    OnDownloadAppStateChangedDelegate m_OnDownloadAppStateChangedEvent;
    OnDownloadYYBProgressChangedDelegate m_OnDownloadYYBProgressChangedEvent;
    OnDownloadYYBStateChangedDelegate m_OnDownloadYYBStateChangedEvent;
};

}   // namespace startup
