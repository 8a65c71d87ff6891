#include "startup/sdk/publisher_sdk.h"

#include "engine/device/android.h"

namespace startup {

namespace {

constexpr SdkOperation publisherOperations[] = {
    {"Init"},
    {"InitSDK"},
    {"Login", "ZevanoLogin"},
    {"Logout", "ZevanoLoginOut"},
    {"GetUserInfo", "GetUserInfo"},
    {"OpenZevanoURL", "OpenZevanoURL", SdkOperation::TwoTexts},   // url, title
    {"OpenZevanoClub", "OpenZevanoClub"},
    {"AccountCreate", "AccountCreate", SdkOperation::OneText},   // role_id
    {"OpenCADPANotice", "OpenCADPANotice"},
    {"LogOnEventRegisterMsg", "registerMsg"},
    {"LogOnEventLoginMsg", "loginMsg"},
};

}   // namespace

void ZVSDKAndroid::Call(std::string method, const std::vector<std::string>& texts) const
{
    CallActivity(std::move(method), texts);
}

std::string ZVSDKAndroid::GetChannelId(const std::string& id) const
{
    return Android::Ask({"", "getChannelId", {id}}, std::string());
}

bool ZVSDKAndroid::IsSimulator() const
{
    return Android::Ask({.name = "isSimulator"}, false);
}

void ZVSDKAndroid::LogOnEventCustomize(const std::string& event_name, const std::string& object_name) const
{
    Call("onEventCustomizeMsg", {event_name, object_name});
}

void ZVSDKAndroid::InstallApk(const std::string& apkPath) const
{
    Call("install", {apkPath});
}

void ZVSDKPlatform::Describe(ClassRecord<ZVSDKPlatform>& c)
{
    c.Static("GetSdkInterface", &GetSdkInterface).FixedTable();
    c.Static("GetChannelId", &GetChannelId);
    c.Static("IsSimulator", &IsSimulator);
    c.Static("LogOnEventCustomize", &LogOnEventCustomize);
    c.Static("InstallApk", &InstallApk);
    for (const SdkOperation& row : publisherOperations) {
        c.Static(row.name, [operation = &row](Arguments& in, Results&) {
            if (m_sdkInterfac && operation->method)
                m_sdkInterfac->Call(operation->method, operation->ReadTexts(in));
        });
    }
}

ZVSDKAndroid& ZVSDKPlatform::GetSdkInterface()
{
    return m_sdkInterfac ? *m_sdkInterfac : m_sdkInterfac.emplace();
}

std::string ZVSDKPlatform::GetChannelId(const std::string& id)
{
    return m_sdkInterfac ? m_sdkInterfac->GetChannelId(id) : "";
}

bool ZVSDKPlatform::IsSimulator()
{
    return m_sdkInterfac && m_sdkInterfac->IsSimulator();
}

void ZVSDKPlatform::LogOnEventCustomize(const std::string& event_name, const std::string& object_name)
{
    if (m_sdkInterfac)
        m_sdkInterfac->LogOnEventCustomize(event_name, object_name);
}

void ZVSDKPlatform::InstallApk(const std::string& apkPath)
{
    if (m_sdkInterfac)
        m_sdkInterfac->InstallApk(apkPath);
}

void ZVCallbackObj::Describe(ClassRecord<ZVCallbackObj>& c)
{
    DescribeShared(c);
    c.Field("token", &ZVCallbackObj::token);
    c.Field("account_name", &ZVCallbackObj::account_name);
    c.Field("channel_id", &ZVCallbackObj::channel_id);
    c.Field("account_id", &ZVCallbackObj::account_id);
    c.Field("callBackEvent", &ZVCallbackObj::callBackEvent);
}

void ZVSDKCallback::Describe(ClassRecord<ZVSDKCallback>& c)
{
    DescribeAccountReceiver(c);
    for (const char* entryPoint : {"ZevanoCallBack", "ZVAndroidCallback", "ZVLogin", "ZVGetUserInfo"}) {
        c.Method(entryPoint, [entryPoint](ZVSDKCallback& self, const std::string& message) {
            self.ZVLuaCallback(message, entryPoint);
        });
    }
}

void ZVSDKCallback::InitSdkCallBack()
{
    EnsureSdkReceiver<ZVSDKCallback>("ZVCallback");
}

void ZVSDKCallback::ZVLuaCallback(const std::string& message, const std::string& event)
{
    LogSdkBanner("ZVLuaCallback", "ZVLuaCallback :" + event);
    if (const auto record = ReadSdkRecord<ZVCallbackObj>(event, message)) {
        record->callBackEvent = event;
        sdkCallbackInLua.Call(record);
    }
}

void ZVSDKCallback::ZVInitResult(const ZVCallbackObj& record) const
{
    Log::Message("SKInitResult :" + record.code);
}

}   // namespace startup
