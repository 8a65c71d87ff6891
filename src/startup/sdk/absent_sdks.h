#pragma once

#include "startup/sdk/sdk_bridge.h"

// The SDKs that this edition doesn't carry. Scripts are the same in all editions, so their tables are there: the
// operations do nothing, or return "" or false, and no registered function is kept.
namespace startup {

struct GoogleCallbackObj
{
    static void Describe(ClassRecord<GoogleCallbackObj>& c);

    std::string id;
    bool isFriend = false;
    int state = 0;
    std::string userName, IdToken, authCode;
};

struct GoogleSDKPlatform
{
    static void Describe(ClassRecord<GoogleSDKPlatform>& c);

    static void GoogleLuaCallback(const GoogleCallbackObj&) {}
};

struct GoogleAnalyticsPlatform
{
    static void Describe(ClassRecord<GoogleAnalyticsPlatform>& c);

    static void InitializeFirebase() {}
    // These two only log.
    static void AnalyticsLogEvent(const std::string& key1, const std::string& key2, float val);
    static void ResetAnalyticsData();

    static constexpr bool firebaseInitialized = false;
};

struct FBCallbackObj
{
    static void Describe(ClassRecord<FBCallbackObj>& c);

    std::string permissions, email, gaming_profile, expiration_timestamp, access_token, user_id, last_refresh;
    std::string graph_domain, granted_permissions, declined_permissions, callback_id;
    bool cancelled = false;
};

struct FBSDKPlatform
{
    static void Describe(ClassRecord<FBSDKPlatform>& c);

    static void OnInitComplete() {}
    static void FBLuaCallback(const std::string& /*str*/, const std::string& /*callBackEvent*/) {}
    /// Only logs.
    static void OnHideOzmic(bool isGameShown);

    inline static const LUACALLBACKFUNC sdkFBCallbackInLua{};
};

}   // namespace startup
