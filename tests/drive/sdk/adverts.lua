-- Rewarded videos: shown only when one is ready, and each event reaches the last registered function once.
--! options --set advertAppKey=SECRET
local sdk = require("sdk")
local expect = sdk.expect
local function send(handler, text) sdk.send("RewardedVideoCallback", handler, text) end

sdk.calls()
UtilsForLua.OMRegisterSDKCallback(nil)
expect(sdk.calls(), "")
local events = {}
UtilsForLua.OMRegisterSDKCallback(function() events[#events + 1] = "replaced" end)
UtilsForLua.OMRegisterSDKCallback(function(text, number) events[#events + 1] = text .. "=" .. number end)
expect(sdk.calls(), "RewardedVideo.Init('SECRET')")
assert(not sdk.log():find("SECRET") and EntryPoint.advertAppKey == nil)

UtilsForLua.OMSDKShowRewardedVideo("chest")
expect(sdk.calls(), "RewardedVideo.IsReady()")
driver.answer("IsReady", true)
UtilsForLua.OMSDKShowRewardedVideo("chest")
expect(sdk.calls(), "RewardedVideo.IsReady() RewardedVideo.Show('chest')")

Scene.Load("world")
driver.wait()
sdk.log()
send("SdkInitSuccessEvent", "")
send("SdkInitFailedEvent", "offline")
send("RewardedVideoAvailabilityChangedEvent", "false")
expect(sdk.log(), "Warning: SdkInitSuccessEvent\nWarning: SdkInitFailedEvent\nRewardedVideoAvailabilityChangedEvent: False")
for name in ("Showed Started Clicked Ended Rewarded Closed ShowFailed"):gmatch("%S+") do
    send("RewardedVideoAd" .. name .. "Event", name)
end
expect(table.concat(events, " "), "Showed=3 Started=5 Clicked=7 Ended=2 Rewarded=1 Closed=4 ShowFailed=6")
assert(sdk.log():find("\nOMLuaCallback :Rewarded\n", 1, true))
