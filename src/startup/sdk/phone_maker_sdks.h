#pragma once

#include "engine/device/android.h"
#include "engine/device/device.h"
#include "startup/sdk/channel_sdk.h"

// The login SDKs of two phone makers. They differ only in their record and in the name of their receiver's object.
namespace startup {

struct MISDKCallbackObj
{
    static constexpr const char* receiverName = "MICallback";
    static void Describe(ClassRecord<MISDKCallbackObj>& c);

    std::string msg;
    int code = 0;
    std::string uid, session;
};

struct HWSDKCallbackObj
{
    static constexpr const char* receiverName = "HWCallback";
    static void Describe(ClassRecord<HWSDKCallbackObj>& c);

    std::string msg;
    int code = 0;
    std::string playerId;
    int playerLv = 0;
    int isAuth = 0;
    std::string displayName;
};

/// The facade. It works without a call of GetSdkInterface.
template <class Platform>
struct PhoneMakerPlatform
{
    static void Describe(ClassRecord<Platform>& c)
    {
        c.Static("GetSdkInterface", &GetSdkInterface).FixedTable();
        c.Static("Init", [] {});
        c.Static("Login", &Login);
    }

    static Platform& GetSdkInterface()
    {
        static Platform instance;
        return instance;
    }
    static void Login()
    {
        if (Device::platform == PlatformKind::Android)
            Android::Call({.name = "Login"});
    }
};

/// The receiver. Its entry point is "AndroidCallback".
template <class Receiver, class Record>
class PhoneMakerCallback : public SdkReceiver
{
public:
    static void Describe(ClassRecord<Receiver>& c)
    {
        c.Static("InitSdkCallBack", &InitSdkCallBack);
        c.Method("RegisterSDKCallback", &Receiver::RegisterSDKCallback);
        c.Method("AndroidCallback", &Receiver::LuaCallback);
        c.StaticProperty("callbackLoginEvent", [] { return 1; });
        c.StaticProperty("callbackLogoutEvent", [] { return 2; });
    }

    /// Makes the object, unless it is there.
    static void InitSdkCallBack() { EnsureSdkReceiver<Receiver>(Record::receiverName); }
    /// Calls the registered function with the message as a record; a malformed one is logged and dropped.
    void LuaCallback(const std::string& message)
    {
        LogSdkBanner("Callback");
        if (const auto record = ReadSdkRecord<Record>("AndroidCallback", message))
            sdkCallbackInLua.Call(record);
    }

    // Scripts judge the results; the client takes no action.
    void LoginResult(const MVCallbackObj&) const {}
    void LogoutResult(const MVCallbackObj&) const {}
};

// clang-format off
struct MISDKPlatform : PhoneMakerPlatform<MISDKPlatform> {};
struct HWSDKPlatform : PhoneMakerPlatform<HWSDKPlatform> {};
class MISDKCallback final : public PhoneMakerCallback<MISDKCallback, MISDKCallbackObj> {};
class HWSDKCallback final : public PhoneMakerCallback<HWSDKCallback, HWSDKCallbackObj> {};
// clang-format on

}   // namespace startup
