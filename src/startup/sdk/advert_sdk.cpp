#include "startup/sdk/advert_sdk.h"

#include "engine/device/android.h"

namespace startup {

namespace {

constexpr const char* advertClass = "RewardedVideo";

/// An event that scripts get. Its text is the placement's name, but the error for a showing that failed.
struct VideoEvent
{
    const char* handler;
    int number;
};

constexpr VideoEvent videoEvents[] = {
    {"RewardedVideoAdRewardedEvent", 1}, {"RewardedVideoAdEndedEvent", 2},   {"RewardedVideoAdShowedEvent", 3},
    {"RewardedVideoAdClosedEvent", 4},   {"RewardedVideoAdStartedEvent", 5}, {"RewardedVideoAdShowFailedEvent", 6},
    {"RewardedVideoAdClickedEvent", 7},
};

}   // namespace

OMSDK& OMSDK::Instance()
{
    static OMSDK instance;
    return instance;
}

void OMSDK::RegisterSDKCallback(LUACALLBACKFUNC function)
{
    sdkOMCallbackInLua = std::move(function);
    if (sdkOMCallbackInLua && !Instance().m_isInitialised)
        Instance().OMSDKInit();
}

void OMSDK::OMSDKInit()
{
    Android::Call({advertClass, "Init", {advertAppKey}});
    EnsureSdkReceiver<RewardedVideoCallback>("RewardedVideoCallback");
    m_isInitialised = true;
}

void OMSDK::ShowRewardedVideo(const std::string& scene_name) const
{
    if (Android::Ask({advertClass, "IsReady"}, false))
        Android::Call({advertClass, "Show", {scene_name}});
}

void OMSDK::OMLuaCallback(const std::string& text, int number)
{
    LogSdkBanner("OMLuaCallback", "OMLuaCallback :" + text);
    sdkOMCallbackInLua.Call(text, number);
}

void RewardedVideoCallback::Describe(ClassRecord<RewardedVideoCallback>& c)
{
    c.Method("SdkInitSuccessEvent", &RewardedVideoCallback::SdkInitSuccessEvent);
    c.Method("SdkInitFailedEvent", &RewardedVideoCallback::SdkInitFailedEvent);
    c.Method("RewardedVideoAvailabilityChangedEvent", &RewardedVideoCallback::RewardedVideoAvailabilityChangedEvent);
    for (const VideoEvent& row : videoEvents) {
        c.Method(row.handler, [event = &row](RewardedVideoCallback&, const std::string& text) {
            Log::Message(std::string(event->handler) + ": " + text);
            OMSDK::OMLuaCallback(text, event->number);
        });
    }
}

void RewardedVideoCallback::SdkInitSuccessEvent() const
{
    Log::Warning("SdkInitSuccessEvent");
}

void RewardedVideoCallback::SdkInitFailedEvent(const std::string& /*error*/) const
{
    Log::Warning("SdkInitFailedEvent");
}

void RewardedVideoCallback::RewardedVideoAvailabilityChangedEvent(const std::string& available) const
{
    Log::Message("RewardedVideoAvailabilityChangedEvent: " + ToText(available == "true"));
}

}   // namespace startup
