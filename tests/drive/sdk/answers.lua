-- Every entry point hands its message to the registered function as a record, and none writes it to the log.
local sdk, fuzz = require("sdk"), require("fuzz")
local expect = sdk.expect
local shared = [[code msg adChannel android_id mac imei device_type brand operators net_type ppi sdk_version device_id
    iscircle roleLevelThreshold fileID result url ]]
local bridges = {
    { class = "ZVSDKCallback", object = "ZVCallback", record = ZVCallbackObj, banner = "ZVLuaCallback",
      entries = { "ZevanoCallBack", "ZVAndroidCallback", "ZVLogin", "ZVGetUserInfo" },
      texts = shared .. "token account_name channel_id account_id", numbers = "canShow" },
    { class = "MVSDKCallback", object = "MVAndroidCallback", record = MVCallbackObj, banner = "MVCallback",
      entries = { "MorvelCallBack", "MVAndroidCallback" },
      texts = shared .. "userName uid openId channel", numbers = "canShow callBackEvent" },
    { class = "MISDKCallback", object = "MICallback", record = MISDKCallbackObj, banner = "Callback",
      entries = { "AndroidCallback" }, texts = "msg uid session", numbers = "code" },
    { class = "HWSDKCallback", object = "HWCallback", record = HWSDKCallbackObj, banner = "Callback",
      entries = { "AndroidCallback" }, texts = "msg playerId displayName", numbers = "code playerLv isAuth" },
}

local got
local function answer(object, entry, text)
    got = nil
    sdk.send(object, entry, text)
    return got
end

for _, bridge in ipairs(bridges) do
    local class, object, first = _G[bridge.class], bridge.object, bridge.entries[1]
    assert(not Scene.Find(object) and class.callbackLoginEvent == 1 and class.callbackLogoutEvent == 2)
    class.InitSdkCallBack()
    class.InitSdkCallBack()
    Scene.Load("world")
    driver.wait()
    expect(driver.objects(bridge.class), 1)
    local receiver = Scene.Find(object):GetComponent(bridge.class)
    local json, check = sdk.answerWith(bridge.texts, bridge.numbers)
    sdk.send(object, first, json)   -- nobody listens yet

    -- A function that fails stays registered; the one that replaces it releases it.
    local failures, kept = 0, setmetatable({}, { __mode = "v" })
    kept[1] = function() failures = failures + 1 error("a script's own") end
    receiver:RegisterSDKCallback(kept[1])
    sdk.send(object, first, json)
    sdk.send(object, first, json)
    receiver:RegisterSDKCallback(function(record) got = record end)
    collectgarbage()
    assert(failures == 2 and not kept[1])
    assert(not sdk.log():find("SECRET"))

    for _, entry in ipairs(bridge.entries) do
        check(answer(object, entry, json))
        assert(getmetatable(got) == bridge.record)
        local stars = ("*"):rep(23)
        expect(sdk.log(), stars .. bridge.banner .. " LOG START" .. stars .. "\n" ..
            (object == "ZVCallback" and "ZVLuaCallback :" .. entry .. "\n" or "") .. stars .. bridge.banner .. " LOG END**" .. stars)
    end

    for text, fault in pairs({
        ['{"token":"SECRET'] = "is malformed JSON at byte 17", [""] = "is malformed JSON at byte 1",
        ['"SECRET"'] = "is no JSON object", [("["):rep(999)] = "is nested too deeply",
    }) do
        assert(not answer(object, first, text))
        expect(sdk.log():match("Error: .*"), "Error: " .. first .. ": the message " .. fault)
    end
    for _, value in ipairs({ '["SECRET"]', '{"SECRET":1}', "null", "true", "1e300", '"SECRET"' }) do
        assert(answer(object, first, ('{"msg":%s,"%s":%s}'):format(value, bridge.numbers:match("%S+"), value)), value)
    end
    for _ = 1, fuzz.rounds(100) do driver.message(object, first, fuzz.damaged(json)) end
    driver.wait()
    assert(not sdk.log():find("SECRET"))

    assert(answer(object, first, "{}").msg == "" and got[bridge.numbers:match("%S+")] == 0)
    got.msg = "written"
    expect(got.msg, "written")
end

expect(answer("ZVCallback", "ZVLogin", '{"callBackEvent":"other"}').callBackEvent, "ZVLogin")
expect(got.code, "")
for text, code in pairs({ ["{}"] = "10000", ['{"code":""}'] = "10000", ['{"code":"-1"}'] = "-1",
                          ['{"code":-1}'] = "-1", ['{"":0,"code":"-2"}'] = "-2" }) do
    expect(answer("MVAndroidCallback", "MorvelCallBack", text).code, code)
end
expect(answer("MICallback", "AndroidCallback", '{"uid":20260101123456,"code":"-18003"}').uid, "20260101123456")
expect(got.code, -18003)
for _, id in ipairs({ "999999999999999", "-1000000000000001", "18446744073709551615", "123456789012345678901" }) do
    expect(answer("MICallback", "AndroidCallback", ('{"uid":%s}'):format(id)).uid, id)
end
assert(MVSDKCallback.callbackCropPhotoFinish_IOS == 8 and ZVSDKCallback.callbackMethodCancel == "-2")

-- The handlers of a head photo: the channel's, and only on iOS.
local photos = {}
local function first(url, isCircle) photos[#photos + 1] = url .. "/" .. isCircle end
local function once()
    photos[#photos + 1] = "once"
    MVSDKCallback.RemoveOnHeadPhotoCallback(once)
end
local function crop(code, event)
    photos = {}
    assert(answer("MVAndroidCallback", "MorvelCallBack", ('{"callBackEvent":%d,"code":"%s","url":"u","iscircle":"1"}'):format(event or 8, code)))
    return table.concat(photos, " ")
end
ZVSDKCallback.AddOnHeadPhotoCallback(first)
MVSDKCallback.AddOnHeadPhotoCallback(once)
Scene.Find("MVAndroidCallback"):GetComponent("MVSDKCallback"):AddOnHeadPhotoCallback(first)
expect(crop(""), "")
driver.device { platform = 1 }
expect(crop("", 7), "")
expect(crop(""), "once u/1")
expect(crop("-1"), "/0")
MVSDKCallback.RemoveOnHeadPhotoCallback(first)
expect(crop(""), "")
