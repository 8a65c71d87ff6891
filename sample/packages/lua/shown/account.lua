-- Asks the publisher's SDK to log in; its answer gives the hero the account's name. Where there is no Android side,
-- nobody answers and the name stays.
local hero = require("hero")

local account = {}

local function onAnswer(answer)
    if answer.callBackEvent ~= "ZVLogin" or answer.code ~= ZVSDKCallback.callbackMethodSuccess then return end
    if answer.account_name ~= "" then hero.name = answer.account_name end
    ZVSDKPlatform.LogOnEventLoginMsg()
end

function account.Start()
    ZVSDKPlatform.GetSdkInterface()
    ZVSDKCallback.InitSdkCallBack()
    Scene.Find("ZVCallback"):GetComponent("ZVSDKCallback"):RegisterSDKCallback(onAnswer)
    ZVSDKPlatform.Login()
end

return account
