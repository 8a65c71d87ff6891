#include "startup/sdk/channel_sdk.h"

#include "engine/device/android.h"
#include "engine/device/device.h"
#include "engine/render/output/open_url.h"

namespace startup {

namespace {

constexpr SdkOperation channelOperations[] = {
    {"Init"},
    {"SwitchAccount"},
    {"GoStoreCommit"},
    {"FAQRoleLevel"},
    {"PlatformcanShowFAQ"},
    {"Login", "login"},
    {"Logout", "logout"},
    {"ShowFloatView", "showFloatView"},
    {"RemoveFloatView", "removeFloatView"},
    {"IsSupportLogout", "isSupportloginOut"},
    {"IsSupportUserCenter", "isSupportUserCenter"},
    {"ShowUserCenter", "showUserCenter"},
    {"GetOtherProperty", "getOtherProperty"},
    {"StartWsqService", "startWsqService"},
    {"StartRecord", "startRecord"},
    {"StopRecord", "stopRecord"},
    {"UploadRecord", "uploadRecord"},
    {"StopPlayRecord", "stopPlayRecord"},
    {"SubmitGameData", "submitGameData", SdkOperation::TextList},
    {"BIEnterGame", "biEnterGame", SdkOperation::TextList},
    {"BICreateRole", "biCreateRole", SdkOperation::TextList},
    {"Share", "share", SdkOperation::TextList},
    {"StartCustomerService", "startCustomerService", SdkOperation::TextList},
    {"InitVoiceEngine", "initVoiceEngine", SdkOperation::TextList},
    {"EnterVoiceRoom", "enterVoiceRoom", SdkOperation::TextList},
    {"OpenOrCloseVoiceMic", "openOrCloseVoiceMic", SdkOperation::TextList},
    {"OpenOrCloseVoiceSpeaker", "openOrCloseVoiceSpeaker", SdkOperation::TextList},
    {"ChangeMode", "changeMode", SdkOperation::TextList},
    {"QuitVoiceRoom", "quitVoiceRoom", SdkOperation::TextList},
    {"PlayRecord", "playRecord", SdkOperation::TextList},
    {"TranslateRecord", "translateRecord", SdkOperation::TextList},
};

constexpr const char* channelSuccess = "10000";

void ActOnIosEvent(const MVCallbackObj& record)
{
    if (record.callBackEvent == SdkEvent::callbackCropPhotoFinish_IOS) {
        const bool isCropped = record.code == channelSuccess;
        MVSDKCallback::onHeadPhotoCallback(isCropped ? record.url : "", isCropped ? record.iscircle : "0");
    } else if (record.callBackEvent == SdkEvent::callbackLaunchVideoFinish_IOS) {
        MVSDKPlatform::InitSDK();
    }
}

}   // namespace

void MVSDKAndroid::Call(const std::string& method, const std::vector<std::string>& objParams) const
{
    try {
        CallActivity(method, objParams);
    } catch (const std::exception& error) {
        Log::Error("the activity's method " + method + " failed: " + error.what());
    }
}

void MVSDKAndroid::OpenQuestionnaireUrl(const std::string& roleId, int roleLev, const std::string& roleName,
                                        const std::string& serverId, const std::string& serverName) const
{
    engine::OpenUrl(
        Android::Ask({"", "GetQuestionnaireUrl", {roleId, roleLev, roleName, serverId, serverName}}, std::string()));
}

void MVSDKAndroid::PlatformcanShowFAQ(const std::string& roleId, int roleLev) const
{
    CallActivity("isSupportQuestionnaire", {ToText(roleLev), roleId});
}

void MVSDKPlatform::Describe(ClassRecord<MVSDKPlatform>& c)
{
    c.Static("GetSdkInterface", &GetSdkInterface).FixedTable();
    c.Static("InitSDK", &InitSDK);
    c.Static("biStatistics", &biStatistics);
    c.Static("OpenQuestionnaireUrl", &OpenQuestionnaireUrl);
    for (const SdkOperation& row : channelOperations) {
        c.Static(row.name, [operation = &row](Arguments& in, Results&) {
            if (m_sdkInterfac && operation->method)
                m_sdkInterfac->Call(operation->method, operation->ReadTexts(in));
        });
    }
}

MVSDKAndroid& MVSDKPlatform::GetSdkInterface()
{
    return m_sdkInterfac ? *m_sdkInterfac : m_sdkInterfac.emplace();
}

void MVSDKPlatform::biStatistics(const std::string& methodName, const std::vector<std::string>& objParams)
{
    if (m_sdkInterfac)
        m_sdkInterfac->Call(methodName, objParams);
}

void MVSDKPlatform::OpenQuestionnaireUrl(const std::string& roleId, int roleLev, const std::string& roleName,
                                         const std::string& serverId, const std::string& serverName)
{
    if (m_sdkInterfac)
        m_sdkInterfac->OpenQuestionnaireUrl(roleId, roleLev, roleName, serverId, serverName);
}

void MVCallbackObj::Describe(ClassRecord<MVCallbackObj>& c)
{
    DescribeShared(c);
    c.Field("userName", &MVCallbackObj::userName);
    c.Field("uid", &MVCallbackObj::uid);
    c.Field("openId", &MVCallbackObj::openId);
    c.Field("channel", &MVCallbackObj::channel);
    c.Field("callBackEvent", &MVCallbackObj::callBackEvent);
}

void MVSDKCallback::Describe(ClassRecord<MVSDKCallback>& c)
{
    DescribeAccountReceiver(c);
    for (const char* entryPoint : {"MorvelCallBack", "MVAndroidCallback"}) {
        c.Method(entryPoint, [entryPoint](MVSDKCallback& self, const std::string& message) {
            self.MVLuaCallback(message, entryPoint);
        });
    }
}

void MVSDKCallback::InitSdkCallBack()
{
    EnsureSdkReceiver<MVSDKCallback>("MVAndroidCallback");
}

void MVSDKCallback::MVLuaCallback(const std::string& message, std::string_view entryPoint)
{
    LogSdkBanner("MVCallback");
    const auto record = ReadSdkRecord<MVCallbackObj>(entryPoint, message);
    if (!record)
        return;
    if (record->code.empty())
        record->code = channelSuccess;
    if (Device::platform == PlatformKind::IPhone)
        ActOnIosEvent(*record);
    sdkCallbackInLua.Call(record);
}

void MVSDKCallback::MVInitResult(const MVCallbackObj& record) const
{
    Log::Message("SKInitResult :" + record.code);
}

}   // namespace startup
