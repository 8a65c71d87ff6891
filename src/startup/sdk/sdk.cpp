#include "startup/sdk/sdk.h"

#include "entities/utils_for_lua.h"
#include "startup/sdk/absent_sdks.h"
#include "startup/sdk/advert_sdk.h"
#include "startup/sdk/channel_sdk.h"
#include "startup/sdk/phone_maker_sdks.h"
#include "startup/sdk/publisher_sdk.h"
#include "startup/sdk/store_login.h"

namespace startup {

void DescribeSdkBridges(ScriptRegistry& r)
{
    r.Class<ZVSDKAndroid>([](auto& c) { c.Name("IZVSDK"); });
    r.Class<ZVSDKPlatform>().Class<ZVCallbackObj>().Class<ZVSDKCallback>();
    r.Class<MVSDKAndroid>([](auto& c) { c.Name("IMVSDK"); });
    r.Class<MVSDKPlatform>().Class<MVCallbackObj>().Class<MVSDKCallback>();

    r.Class<TapTapSDKPlatform>().Class<TaptapCallbackObj>().Class<StoreLoginCallback>();
    r.Class<MISDKPlatform>().Class<MISDKCallbackObj>().Class<MISDKCallback>();
    r.Class<HWSDKPlatform>().Class<HWSDKCallbackObj>().Class<HWSDKCallback>();
    r.Class<GoogleSDKPlatform>().Class<GoogleCallbackObj>().Class<GoogleAnalyticsPlatform>();
    r.Class<FBSDKPlatform>().Class<FBCallbackObj>();

    r.Class<RewardedVideoCallback>();
    r.Extend<entities::UtilsForLua>([](ClassRecord<entities::UtilsForLua>& c) {
        c.Static("OMRegisterSDKCallback", &OMSDK::RegisterSDKCallback);
        c.Static("OMSDKShowRewardedVideo",
                 [](const std::string& scene_name) { OMSDK::Instance().ShowRewardedVideo(scene_name); });
    });
}

}   // namespace startup
