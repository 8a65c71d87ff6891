/*
 * Sets up the store's login and the limit of play time on Android, and acts on the limit's
 * decisions. InitSDK hands over this object's name and that of OnPlayTimeLimit, by which the
 * decisions come back as text.
 */
#include "client/entry_point.h"
#include "engine/core/log.h"
#include "engine/device/android.h"
#include "script/lua_callback.h"
#include "startup/sdk/store_login.h"

#include <charconv>

namespace client {

void EntryPoint::InitSDK()
{
    startup::TapTapSDKPlatform::Init(storeClientId);
    Log::Warning("the limit of play time is set up");
    // The last two say who hears of its decisions, see OnPlayTimeLimit.
    constexpr bool canSwitchAccount = false;
    Android::Call({"PlayTimeLimit", "Init", {storeClientId, canSwitchAccount, Object().Name(), "OnPlayTimeLimit"}});
}

void EntryPoint::OnPlayTimeLimit(const std::string& message)
{
    enum
    {
        Allowed = 500,
        LoggedOut = 1000,
        NotVerified = 9002
    };

    int code = 0;
    const char* end = message.data() + message.size();
    // Reading stops at the first character that isn't part of the number, and one separator is
    // skipped: "500:ok" gives 500 and "ok", a bare "1000" an empty text. Without a leading number
    // the code stays 0, which is only logged.
    const char* rest = std::from_chars(message.data(), end, code).ptr;
    const std::string text(rest < end ? rest + 1 : end, end);
    Log::Message("code: " + std::to_string(code) + " error Message: " + text);
    Log::Warning("code =" + std::to_string(code) + text);

    if (code == Allowed)
        Android::Call({"PlayTimeLimit", "EnterGame"});
    else if (code == LoggedOut)
        Android::Call({"PlayTimeLimit", "LeaveGame"});
    else if (code == NotVerified)
        CallGlobal("VerifyAntiAddiction");
}

}   // namespace client
