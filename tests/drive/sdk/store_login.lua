-- The store's login: the stored token, else the login page; each check calls the script at most once.
local sdk = require("sdk")
local expect = sdk.expect
local token, checkToken = sdk.answerWith("access_token kid macAlgorithm tokenType macKey")
local none = '{"code":1,"message":"no login"}'
local function send(method, text) sdk.send("StoreLoginCallback", method, text) end

local records
local function states()
    local list = {}
    for i, record in ipairs(records) do
        list[i] = record.state
        if record.state == 0 then checkToken(record) else assert(record.access_token == "" and record.macKey == "") end
    end
    return table.concat(list, " ")
end
TapTapSDKPlatform.RegisterSDKCallback(function(record) records[#records + 1] = record end)

sdk.calls()
sdk.log()
for _, case in ipairs({
    { stored = token, states = "0", log = "已登录" },
    { stored = none, page = token, states = "0", log = "当前未登录\n登录成功" },
    { stored = none, page = '{"code":80002,"message":"closed","macKey":"SECRET"}', states = "2",
      log = "当前未登录\nencounter exception:80002 message:closed\n登录取消" },
    { stored = "{}", page = '{"code":80001,"message":"offline"}', states = "1",
      log = "当前未登录\nencounter exception:80001 message:offline\n登录失败" },
    { stored = none, page = '{"message":"no code"}', states = "", log = "当前未登录" },
    { stored = '{"kid":SECRET', page = '{"kid":"SECRET', states = "",
      log = "Error: OnAccessToken: the message is malformed JSON at byte 8\n当前未登录\n" ..
          "Error: OnLogin: the message is malformed JSON at byte 15" },
}) do
    records = {}
    TapTapSDKPlatform.LoginRequestIdToken()
    send("OnLogin", token)   -- not asked for yet
    send("OnAccessToken", case.stored)
    if case.page then send("OnLogin", case.page) end
    send("OnAccessToken", token)   -- the check is over
    send("OnLogin", token)
    expect(sdk.calls(), "StoreLogin.GetAccessToken()" .. (case.page and " StoreLogin.Login()" or ""))
    expect(states(), case.states)
    expect(sdk.log(), case.log)
end

-- Two checks at once, across a scene load.
records = {}
TapTapSDKPlatform.LoginRequestIdToken()
TapTapSDKPlatform.LoginRequestIdToken()
Scene.Load("world")
send("OnAccessToken", none)
send("OnAccessToken", token)
send("OnLogin", '{"code":80002,"message":""}')
expect(states(), "0 2")

local own = TaptapCallbackObj.TaptapCallbackObj()
TapTapSDKPlatform.LoginCallback(own)
assert(records[3] == own)
sdk.calls()
TapTapSDKPlatform.Logout()
expect(sdk.calls(), "StoreLogin.Logout()")
