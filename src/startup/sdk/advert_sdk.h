#pragma once

#include "startup/sdk/sdk_bridge.h"

namespace startup {

/// Rewarded-video adverts: the Android class "RewardedVideo". Scripts reach it through `UtilsForLua`.
class OMSDK
{
public:
    static OMSDK& Instance();

    /// `function(text, number)` gets the events of videos, see advert_sdk.cpp; the one before it is released. The first
    /// function initialises the SDK.
    static void RegisterSDKCallback(LUACALLBACKFUNC function);
    /// Initialises the SDK and subscribes to its events, each once however often this is called.
    void OMSDKInit();
    /// Does nothing unless a video is ready.
    void ShowRewardedVideo(const std::string& scene_name) const;

    /// Logs the event and calls the registered function.
    static void OMLuaCallback(const std::string& text, int number);

    /// The start-up setting: this application's key for the SDK.
    inline static std::string advertAppKey = "Pn4sXe7RbW2qLc9VmT5hKz3GdY8uJa6F";

private:
    inline static LUACALLBACKFUNC sdkOMCallbackInLua;
    bool m_isInitialised = false;
};

/// The subscription, on the object of this name: the SDK's events are messages that name their handler.
class RewardedVideoCallback final : public Component
{
public:
    static void Describe(ClassRecord<RewardedVideoCallback>& c);

    // These three only log.
    void SdkInitSuccessEvent() const;
    void SdkInitFailedEvent(const std::string& error) const;
    /// `available`: "true" or "false".
    void RewardedVideoAvailabilityChangedEvent(const std::string& available) const;
};

}   // namespace startup
