#pragma once

#include "startup/sdk/account_receiver.h"

// The publisher's SDK: its account, its event log, its installer. sdk_bridge.h tells the pattern.
namespace startup {

/// The interface to the SDK, "IZVSDK" to scripts. The table in publisher_sdk.cpp has all operations; here are those that
/// return something, or that the client calls itself.
class ZVSDKAndroid
{
public:
    /// Any method of the activity; its answer is dropped.
    void Call(std::string method, const std::vector<std::string>& texts) const;

    std::string GetChannelId(const std::string& id) const;
    bool IsSimulator() const;
    void LogOnEventCustomize(const std::string& event_name, const std::string& object_name) const;
    void InstallApk(const std::string& apkPath) const;
};

/// The facade. Its operations do nothing, and return "" or false, until GetSdkInterface has been called.
class ZVSDKPlatform
{
public:
    static void Describe(ClassRecord<ZVSDKPlatform>& c);

    /// Makes the interface on the first call.
    static ZVSDKAndroid& GetSdkInterface();

    static std::string GetChannelId(const std::string& id);
    static bool IsSimulator();
    static void LogOnEventCustomize(const std::string& event_name, const std::string& object_name);
    /// Hands a downloaded application package to the installer.
    static void InstallApk(const std::string& apkPath);

private:
    inline static std::optional<ZVSDKAndroid> m_sdkInterfac;
};

/// One answer.
struct ZVCallbackObj : AccountAnswer
{
    static void Describe(ClassRecord<ZVCallbackObj>& c);

    std::string token, account_name, channel_id, account_id;
    std::string callBackEvent;   // the entry point that it came through
};

/// The receiver, on the object "ZVCallback". Its entry points are "ZevanoCallBack", "ZVAndroidCallback", "ZVLogin" and
/// "ZVGetUserInfo".
class ZVSDKCallback final : public SdkReceiver
{
public:
    static void Describe(ClassRecord<ZVSDKCallback>& c);

    /// Makes the object, unless it is there.
    static void InitSdkCallBack();
    /// Calls the registered function with the message as a record; a malformed one is logged and dropped.
    void ZVLuaCallback(const std::string& message, const std::string& event);

    // Scripts judge the results; the client takes no action on any code.
    void ZVInitResult(const ZVCallbackObj& record) const;
    void ZVLoginResult(const ZVCallbackObj&) const {}
    void ZVLogoutResult(const ZVCallbackObj&) const {}
    void ZVGetOtherProperty(const ZVCallbackObj&) const {}
    void ZVVoiceInitResult(const ZVCallbackObj&) const {}

    /// No answer of this SDK calls them.
    inline static HeadPhotoHandlers onHeadPhotoCallback;
};

}   // namespace startup
