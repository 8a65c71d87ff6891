/*
 * Gives scripts the tables of the Google and Facebook SDKs without the SDKs behind them. Each
 * platform's Describe registers a list of names as empty functions and adds single entries for
 * operations that return a value or write a log line. The callback objects are plain records that
 * scripts can create and read.
 */
#include "startup/sdk/absent_sdks.h"

namespace startup {

namespace {

// Gives each name an empty function, so a script that calls it finds something to call. An
// operation that has to return a value needs its own entry instead.
template <class T>
void DescribeIdleOperations(ClassRecord<T>& c, std::initializer_list<const char*> names)
{
    for (const char* name : names)
        c.Static(name, [] {});
}

}   // namespace

void GoogleCallbackObj::Describe(ClassRecord<GoogleCallbackObj>& c)
{
    c.Constructor<>();
    // Scripts find a field by this string, so it has to stay the same when the member is renamed.
    c.Field("id", &GoogleCallbackObj::id);
    c.Field("isFriend", &GoogleCallbackObj::isFriend);
    c.Field("state", &GoogleCallbackObj::state);
    c.Field("userName", &GoogleCallbackObj::userName);
    c.Field("IdToken", &GoogleCallbackObj::IdToken);
    c.Field("authCode", &GoogleCallbackObj::authCode);
}

void GoogleSDKPlatform::Describe(ClassRecord<GoogleSDKPlatform>& c)
{
    // A login ends at once without an answer, so a script mustn't wait for a callback from it.
    DescribeIdleOperations(c, {"LoginAuthCode", "LoginRequestIdToken", "Logout", "RegisterSDKCallback"});
    // These two return text, so a script can join or compare the result without a test for nil.
    c.Static("GetIDToToken", [] { return ""; });
    c.Static("GetServerAuthCode", [] { return ""; });
}

void GoogleAnalyticsPlatform::Describe(ClassRecord<GoogleAnalyticsPlatform>& c)
{
    DescribeIdleOperations(c, {"Init", "AnalyticsLogin"});
    c.Static("AnalyticsLogEvent", &AnalyticsLogEvent);
    c.Static("ResetAnalyticsData", &ResetAnalyticsData);
}

void GoogleAnalyticsPlatform::AnalyticsLogEvent(const std::string& key1, const std::string& key2, float val)
{
    // The parts are joined without separators: the keys "stage" and "clear" give "Logging a
    // progress event.stageclear", with the value right behind.
    Log::Message("Logging a progress event." + key1 + key2 + ToText(val));
}

void GoogleAnalyticsPlatform::ResetAnalyticsData()
{
    Log::Message("Reset analytics data.");
}

void FBCallbackObj::Describe(ClassRecord<FBCallbackObj>& c)
{
    c.Constructor<>();
    c.Field("permissions", &FBCallbackObj::permissions);
    c.Field("email", &FBCallbackObj::email);
    c.Field("gaming_profile", &FBCallbackObj::gaming_profile);
    c.Field("expiration_timestamp", &FBCallbackObj::expiration_timestamp);
    c.Field("access_token", &FBCallbackObj::access_token);
    c.Field("user_id", &FBCallbackObj::user_id);
    c.Field("last_refresh", &FBCallbackObj::last_refresh);
    c.Field("graph_domain", &FBCallbackObj::graph_domain);
    c.Field("granted_permissions", &FBCallbackObj::granted_permissions);
    c.Field("declined_permissions", &FBCallbackObj::declined_permissions);
    c.Field("callback_id", &FBCallbackObj::callback_id);
    c.Field("cancelled", &FBCallbackObj::cancelled);
}

void FBSDKPlatform::Describe(ClassRecord<FBSDKPlatform>& c)
{
    // RegisterSDKCallback is in this list too, so a function that a script passes to it is
    // dropped.
    DescribeIdleOperations(c, {"InitSDK", "CallFBLoginForPublish", "Logout", "RefreshCurrentAccessToken", "AppEvent",
                               "GetAppLink", "FetchDeferredAppLinkData", "RegisterSDKCallback", "AppRequest",
                               "ShareLink", "FeedShare"});
    // With false from both, a script that asks sees neither a ready SDK nor a login.
    c.Static("Init", [] { return false; });
    c.Static("IsLogin", [] { return false; });
}

void FBSDKPlatform::OnHideOzmic(bool isGameShown)
{
    Log::Message("Is game shown: " + ToText(isGameShown));
}

}   // namespace startup
