-- Each operation reaches its method of the Android side with its arguments; the publisher's and the channel's only once
-- their interface is made.
local sdk = require("sdk")
local expect, list = sdk.expect, { "a", "b", 3 }
driver.answer("getChannelId", "100001")
driver.answer("isSimulator", true)
driver.answer("GetQuestionnaireUrl", "https://example.com/q")

local publisher = {
    { "Init", "" }, { "InitSDK", "" }, { "Login", "ZevanoLogin()" }, { "Logout", "ZevanoLoginOut()" },
    { "GetUserInfo", "GetUserInfo()" }, { "OpenZevanoClub", "OpenZevanoClub()" }, { "OpenCADPANotice", "OpenCADPANotice()" },
    { "LogOnEventRegisterMsg", "registerMsg()" }, { "LogOnEventLoginMsg", "loginMsg()" }, { "IsSimulator", "isSimulator()" },
    { "GetChannelId", "getChannelId('id')", "id" },
    { "AccountCreate", "AccountCreate('7')", 7 },
    { "OpenZevanoURL", "OpenZevanoURL('url', 'title')", "url", "title" },
    { "LogOnEventCustomize", "onEventCustomizeMsg('event', 'object')", "event", "object" },
    { "InstallApk", "install('new.apk')", "new.apk" },
}
local channel = {
    { "Init", "" }, { "InitSDK", "" }, { "SwitchAccount", "" }, { "GoStoreCommit", "" }, { "FAQRoleLevel", "" },
    { "PlatformcanShowFAQ", "", "role", 12 },
    { "IsSupportLogout", "isSupportloginOut()" },
    { "BIEnterGame", "biEnterGame('a', 'b', '3')", list },
    { "BICreateRole", "biCreateRole()", {} },
    { "biStatistics", "biEnterGame('a', 'b', '3')", "biEnterGame", list },
    { "OpenQuestionnaireUrl", "GetQuestionnaireUrl('id', 12, 'Rowan', 's1', 'North') System.OpenUrl('https://example.com/q')",
      "id", 12, "Rowan", "s1", "North" },
}
-- All others are named like their method.
local function addNamedAlike(names, arguments)
    for name in names:gmatch("%S+") do channel[#channel + 1] = { name, name:gsub("^.", string.lower) .. arguments, list } end
end
addNamedAlike([[Login Logout ShowFloatView RemoveFloatView IsSupportUserCenter ShowUserCenter GetOtherProperty
    StartWsqService StartRecord StopRecord UploadRecord StopPlayRecord]], "()")
addNamedAlike([[SubmitGameData Share StartCustomerService InitVoiceEngine EnterVoiceRoom OpenOrCloseVoiceMic
    OpenOrCloseVoiceSpeaker ChangeMode QuitVoiceRoom PlayRecord TranslateRecord]], "('a', 'b', '3')")

sdk.calls()
sdk.log()
assert(ZVSDKPlatform.GetChannelId("id") == "" and ZVSDKPlatform.IsSimulator() == false)
for _, bridge in ipairs({ { ZVSDKPlatform, publisher }, { MVSDKPlatform, channel } }) do
    local facade, cases = unpack(bridge)
    for _, case in ipairs(cases) do facade[case[1]](unpack(case, 3)) end
    expect(sdk.calls(), "")
    assert(facade.GetSdkInterface() and facade.GetSdkInterface() == facade.GetSdkInterface())
    for _, case in ipairs(cases) do
        facade[case[1]](unpack(case, 3))
        expect(sdk.calls(), case[2])
    end
end
assert(ZVSDKPlatform.GetChannelId("id") == "100001" and ZVSDKPlatform.IsSimulator() == true)
sdk.calls()

-- The phone makers' need no interface, but Android.
for _, facade in ipairs({ MISDKPlatform, HWSDKPlatform }) do
    facade.Init()
    for platform, calls in pairs({ [0] = "Login()", [1] = "" }) do
        driver.device { platform = platform }
        facade.Login()
        expect(sdk.calls(), calls)
    end
    assert(facade.GetSdkInterface())
end

-- The SDKs that this edition lacks.
for facade, names in pairs({
    [GoogleSDKPlatform] = "LoginAuthCode LoginRequestIdToken Logout RegisterSDKCallback",
    [GoogleAnalyticsPlatform] = "Init AnalyticsLogin",
    [FBSDKPlatform] = [[InitSDK CallFBLoginForPublish Logout RefreshCurrentAccessToken AppEvent GetAppLink
        FetchDeferredAppLinkData RegisterSDKCallback AppRequest ShareLink FeedShare]],
}) do
    for name in names:gmatch("%S+") do facade[name](error) end
end
assert(GoogleSDKPlatform.GetIDToToken() == "" and GoogleSDKPlatform.GetServerAuthCode() == "")
assert(FBSDKPlatform.Init() == false and FBSDKPlatform.IsLogin() == false)
GoogleAnalyticsPlatform.AnalyticsLogEvent("level", "up", 1.5)
GoogleAnalyticsPlatform.ResetAnalyticsData()
expect(sdk.calls(), "")
expect(sdk.log(), "Logging a progress event.levelup1.5\nReset analytics data.")
