#pragma once

#include "startup/sdk/sdk_bridge.h"

// The game store's login: the Android class "StoreLogin". A login check asks for the stored token first, and shows the
// store's login page only when there is none.
namespace startup {

/// How a login check ended. The five texts are the parts of the token, and empty unless the player is logged in.
struct TaptapCallbackObj
{
    enum State
    {
        LoggedIn = 0,
        Failed = 1,
        Cancelled = 2
    };

    static void Describe(ClassRecord<TaptapCallbackObj>& c);

    std::string access_token, kid, macAlgorithm, tokenType, macKey;
    int state = LoggedIn;
};

class TapTapSDKPlatform
{
public:
    static void Describe(ClassRecord<TapTapSDKPlatform>& c);

    /// Sets the SDK up; comes before the first login.
    static void Init(const std::string& clientId);

    /// Starts a login check, which ends with at most one call of the registered function.
    static void LoginRequestIdToken() { GetAccessToken(); }
    /// Asks for the stored token. Any failure goes on with LoginIn.
    static void GetAccessToken();
    /// Has the SDK show its login page. A failure without an error code reaches nobody.
    static void LoginIn();
    static void Logout();

    /// Releases the function before it.
    static void RegisterSDKCallback(LUACALLBACKFUNC function) { sdkCallbackInLua = std::move(function); }
    static void LoginCallback(const std::shared_ptr<TaptapCallbackObj>& record) { sdkCallbackInLua.Call(record); }

private:
    inline static LUACALLBACKFUNC sdkCallbackInLua;
};

/// The receiver, on the object of this name. A message holds the five parts of a token, or a failure such as
/// {"code":80002,"message":"..."}. Each ends one request; one that nobody waits for is dropped.
class StoreLoginCallback final : public Component
{
public:
    static void Describe(ClassRecord<StoreLoginCallback>& c);

    void OnAccessToken(const std::string& message);
    void OnLogin(const std::string& message);

private:
    friend class TapTapSDKPlatform;

    /// Made on first use.
    static StoreLoginCallback& Instance();

    // Requests that wait for their answer. All are alike, so a count is their queue.
    int m_tokenRequests = 0;
    int m_loginRequests = 0;
};

}   // namespace startup
