/*
 * Runs the store login between scripts and the Android class in two stages. GetAccessToken asks
 * for a stored token, and the answer arrives as a message at OnAccessToken: a token goes straight
 * to the registered Lua function, and anything else leads on to LoginIn. OnLogin then turns the
 * second answer into a token, a cancellation or a failure for the same function. The two counters
 * in the receiver pair answers with requests, so each request is counted where it is sent and
 * taken off where its answer comes in.
 */
#include "startup/sdk/store_login.h"

#include "engine/device/android.h"

namespace startup {

namespace {

constexpr const char* storeLoginClass = "StoreLogin";

/// Null unless the answer holds a token.
std::shared_ptr<TaptapCallbackObj> ReadToken(const std::optional<Value>& answer)
{
    if (!answer)
        return nullptr;
    auto record = std::make_shared<TaptapCallbackObj>();
    SetSdkFields(ClassOf<TaptapCallbackObj>(), record.get(), *answer);
    // Set after the fields are filled in, so the record says LoggedIn whatever the answer has put
    // into "state".
    record->state = TaptapCallbackObj::LoggedIn;
    // The access token alone decides. The other four texts may be empty and the login still
    // counts.
    return record->access_token.empty() ? nullptr : record;
}

/// Null when the answer has no such field, or one of another type.
template <class T>
const T* FindAnswerField(const Value& answer, std::string_view name)
{
    const Value* field = answer.Find(name);
    return field ? std::get_if<T>(&field->data) : nullptr;
}

void ReportLoginFailure(const Value& answer)
{
    constexpr int cancelledByUser = 80002;

    const double* code = FindAnswerField<double>(answer, "code");
    if (!code)
        return;
    const std::string* text = FindAnswerField<std::string>(answer, "message");
    Log::Message("encounter exception:" + ToText(*code) + " message:" + (text ? *text : ""));

    // Code 80002 gives Cancelled, and any other number, such as 5, gives Failed. The comparison is
    // exact, since a double holds integers of this size without rounding.
    const bool isCancelled = *code == cancelledByUser;
    Log::Message(isCancelled ? "登录取消" : "登录失败");
    auto record = std::make_shared<TaptapCallbackObj>();
    record->state = isCancelled ? TaptapCallbackObj::Cancelled : TaptapCallbackObj::Failed;
    TapTapSDKPlatform::LoginCallback(record);
}

}   // namespace

void TaptapCallbackObj::Describe(ClassRecord<TaptapCallbackObj>& c)
{
    // ReadToken fills its record through this class description as well, so a changed name affects
    // both the scripts and the reading of answers.
    c.Constructor<>();
    c.Field("access_token", &TaptapCallbackObj::access_token);
    c.Field("kid", &TaptapCallbackObj::kid);
    c.Field("macAlgorithm", &TaptapCallbackObj::macAlgorithm);
    c.Field("tokenType", &TaptapCallbackObj::tokenType);
    c.Field("macKey", &TaptapCallbackObj::macKey);
    c.Field("state", &TaptapCallbackObj::state);
}

void TapTapSDKPlatform::Describe(ClassRecord<TapTapSDKPlatform>& c)
{
    // Scripts get the check as a whole. Init and the single steps GetAccessToken and LoginIn
    // aren't registered for them.
    c.Static("LoginRequestIdToken", &LoginRequestIdToken);
    c.Static("Logout", &Logout);
    c.Static("RegisterSDKCallback", &RegisterSDKCallback);
    c.Static("LoginCallback", &LoginCallback);
}

void TapTapSDKPlatform::Init(const std::string& clientId)
{
    // Creates the receiver before the Android side is set up, so there is an object to take its
    // messages.
    StoreLoginCallback::Instance();
    Android::Call({storeLoginClass, "Init", {clientId}});
}

void TapTapSDKPlatform::GetAccessToken()
{
    Android::Call({storeLoginClass, "GetAccessToken"});
    // Counted after the call, so a call that throws leaves no request waiting.
    ++StoreLoginCallback::Instance().m_tokenRequests;
}

void TapTapSDKPlatform::LoginIn()
{
    Android::Call({storeLoginClass, "Login"});
    ++StoreLoginCallback::Instance().m_loginRequests;
}

void TapTapSDKPlatform::Logout()
{
    Android::Call({storeLoginClass, "Logout"});
}

void StoreLoginCallback::Describe(ClassRecord<StoreLoginCallback>& c)
{
    c.Method("OnAccessToken", &StoreLoginCallback::OnAccessToken);
    c.Method("OnLogin", &StoreLoginCallback::OnLogin);
}

StoreLoginCallback& StoreLoginCallback::Instance()
{
    return EnsureSdkReceiver<StoreLoginCallback>("StoreLoginCallback").GetOrAdd<StoreLoginCallback>();
}

void StoreLoginCallback::OnAccessToken(const std::string& message)
{
    if (m_tokenRequests == 0)
        return;
    // Taken off before the answer is handled, so the request is over even if the registered
    // function throws. With one request and two answers, the first takes the count from 1 to 0 and
    // the second is dropped above.
    --m_tokenRequests;

    if (const auto token = ReadToken(ParseSdkMessage("OnAccessToken", message))) {
        Log::Message("已登录");
        TapTapSDKPlatform::LoginCallback(token);
    } else {
        Log::Message("当前未登录");
        TapTapSDKPlatform::LoginIn();
    }
}

void StoreLoginCallback::OnLogin(const std::string& message)
{
    if (m_loginRequests == 0)
        return;
    --m_loginRequests;

    const std::optional<Value> answer = ParseSdkMessage("OnLogin", message);
    if (const auto token = ReadToken(answer)) {
        Log::Message("登录成功");
        TapTapSDKPlatform::LoginCallback(token);
    } else if (answer) {
        ReportLoginFailure(*answer);
    }
}

}   // namespace startup
