#pragma once

#include "startup/sdk/account_receiver.h"

// The channel's SDK: account, reports, customer service, sharing, voice chat. sdk_bridge.h tells the pattern.
namespace startup {

/// The interface to the SDK, "IMVSDK" to scripts. Most operations are rows of the table in channel_sdk.cpp. None returns
/// anything: answers come as messages.
class MVSDKAndroid
{
public:
    /// Any method of the activity. A failure is logged as an error and goes no further.
    void Call(const std::string& method, const std::vector<std::string>& objParams) const;

    // These two throw when the call fails.

    /// Asks for the address of the role's questionnaire, and opens it.
    void OpenQuestionnaireUrl(const std::string& roleId, int roleLev, const std::string& roleName,
                              const std::string& serverId, const std::string& serverName) const;
    /// Asks whether the role has a questionnaire. The facade doesn't forward this one.
    void PlatformcanShowFAQ(const std::string& roleId, int roleLev) const;
};

/// The facade. Its operations do nothing until GetSdkInterface has been called.
class MVSDKPlatform
{
public:
    static void Describe(ClassRecord<MVSDKPlatform>& c);

    /// Makes the interface on the first call.
    static MVSDKAndroid& GetSdkInterface();

    /// The Android side sets the SDK up by itself.
    static void InitSDK() {}
    static void biStatistics(const std::string& methodName, const std::vector<std::string>& objParams);
    static void OpenQuestionnaireUrl(const std::string& roleId, int roleLev, const std::string& roleName,
                                     const std::string& serverId, const std::string& serverName);

private:
    inline static std::optional<MVSDKAndroid> m_sdkInterfac;
};

/// One answer. Its `code` is "10000" when the message has none.
struct MVCallbackObj : AccountAnswer
{
    static void Describe(ClassRecord<MVCallbackObj>& c);

    std::string userName, uid, openId, channel;
    int callBackEvent = 0;   // see SdkEvent
};

/// Who asks the customer service.
struct MVCustomerInfo
{
    std::string serverName, serverId, roleName, roleId, roleLevel;
};

/// The receiver, on the object "MVAndroidCallback". Its entry points are "MorvelCallBack" and "MVAndroidCallback".
class MVSDKCallback final : public SdkReceiver
{
public:
    static void Describe(ClassRecord<MVSDKCallback>& c);

    /// Makes the object, unless it is there.
    static void InitSdkCallBack();
    /// Calls the registered function with the message as a record; a malformed one is logged and dropped.
    void MVLuaCallback(const std::string& message, std::string_view entryPoint);

    // Scripts judge the results; the client takes no action on any code.
    void MVInitResult(const MVCallbackObj& record) const;
    void MVLoginResult(const MVCallbackObj&) const {}
    void MVLogoutResult(const MVCallbackObj&) const {}
    void MVGetOtherProperty(const MVCallbackObj&) const {}
    void MVVoiceInitResult(const MVCallbackObj&) const {}
    void MVVoiceEnterRoomResult(const MVCallbackObj&) const {}
    void MVVoiceOpenOrCloseMicResult(const MVCallbackObj&) const {}
    void MVVoiceOpenOrCloseSpeakerResult(const MVCallbackObj&) const {}
    void MVVoiceQuiteRoomResult(const MVCallbackObj&) const {}
    void MVVoiceChangeModeResult(const MVCallbackObj&) const {}
    void MVVoiceStartRecordResult(const MVCallbackObj&) const {}
    void MVVoiceStopRecordResult(const MVCallbackObj&) const {}
    void MVVoiceUploadRecordResult(const MVCallbackObj&) const {}
    void MVVoicePlayRecordResult(const MVCallbackObj&) const {}
    void MVVoiceStopPlayRecordResult(const MVCallbackObj&) const {}
    void MVVoiceTranslateResult(const MVCallbackObj&) const {}
    void MVShareEventResult(const MVCallbackObj&) const {}

    /// On iOS, called when a photo has been cropped: with "" and "0" when that failed.
    inline static HeadPhotoHandlers onHeadPhotoCallback;
};

}   // namespace startup
