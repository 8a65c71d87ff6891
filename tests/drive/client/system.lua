-- The general services that scripts call.
local util = GameUtil

-- Texts and identifiers.
assert(util.md5("abc") == "900150983CD24FB0D6963F7D28E17F72" and util.md5("a\0c") ~= util.md5("a") and util.md5({}) == nil)
for _, text in ipairs({ "", "a", "ab", "文字" }) do assert(util.Base64Decode(util.Base64Encode(text)) == text) end
assert(util.Base64Encode("ab") == "YWI=" and util.Base64Encode() == nil and not pcall(util.Base64Decode, "?"))
for _ = 1, 20 do
    local guid = util.NewGUID()
    assert(guid:gsub("%x", "x") == "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx" and guid:find("^4%w+%-[89ab]", 15), guid)
end
assert(util.NewGUID() ~= util.NewGUID())
local seed = util.GenRandomSeed()
assert(seed >= 0 and seed < 2 ^ 31 and seed == util.GenRandomSeed())
driver.wait()
assert(seed ~= util.GenRandomSeed())

-- Whether the last two arguments are one object.
local object, other = GameObject.New("one"), GameObject.New("two")
assert(util.Equals(object, object) and util.Equals(other, object, object) and not util.Equals(object, other))
assert(util.Equals(nil, nil) and not util.Equals(nil, object))
assert(not util.Equals(1, 1) and not util.Equals("a", "a") and not util.Equals(true, true))
assert(not pcall(util.Equals, object, {}) and not pcall(util.Equals, object) and not pcall(util.Equals))

-- Settings and what is kept.
assert(util.GetAssetsPath() == EntryPoint.AssetsPath and util.GetStreamingAssetsPath() == "assets://")
assert(util.GetWebUrl() == "127.0.0.1:0" and EntryPoint.serverWebUrl == "127.0.0.1:0")
EntryPoint.serverWebUrl = "10.0.0.1:80"
assert(util.GetWebUrl() == "10.0.0.1:80" and util.GetPlatFormVersion() == "android" and util.GetSpecialRegion() == "")
assert(util.IsNoResourceUpdate() and util.GetProxySDK() == 2 and util.GetDiskFreeSpace("ignored", "/") > 0)
assert(select("#", util.GetSteamUserInfo()) == 2)
assert(util.GetPlayerPrefs("volume") == 0)
util.SetPlayerPrefs("volume", 0.1)
assert(math.abs(util.GetPlayerPrefs("volume") - 0.1) < 1e-7)
util.SetPreviewSwitch(true)
util.SetPreviewSwitch(false)
assert(io.open(EntryPoint.AssetsPath .. "/UserData/previewswitch"):read("*a") == "false")

-- What is logged, and the outside services that are called.
driver.log()
driver.calls()
util.EasyWarn("ignored", "careful")
util.VerifyAntiAddiction("role 7")
util.AntiAddictionLogout()
util.YYBCheckNeedUpdate()
util.YYBPopup()
util.RequestStoragePermission()
driver.answer("IsGranted", false)
util.RequestStoragePermission()
local log, calls = {}, {}
for _, entry in ipairs(driver.log()) do log[#log + 1] = entry.kind .. " " .. entry.text end
for _, call in ipairs(driver.calls()) do
    for i, argument in ipairs(call.arguments) do call.arguments[i] = tostring(argument) end
    calls[#calls + 1] = call.class .. "." .. call.name .. "(" .. table.concat(call.arguments, ", ") .. ")"
end
local read, write = "(android.permission.READ_EXTERNAL_STORAGE)", "(android.permission.WRITE_EXTERNAL_STORAGE)"
local function compare(found, expected)
    assert(table.concat(found, "\n") == table.concat(expected, "\n"), table.concat(found, "\n"))
end
compare(log, { "Warning careful", "Message 实名认证id roleId:role 7", "Message AntiAddictionLogout", "Message CheckNeedUpdate",
               "Message StartSaveUpdate" })
compare(calls, { "PlayTimeLimit.Start(true, role 7)", "PlayTimeLimit.Exit()",
                 "com.appstore.msdk.api.WGPlatform.WGCheckNeedUpdate()",
                 "com.appstore.msdk.api.WGPlatform.WGStartSaveUpdate(true)",
                 "Permission.IsGranted" .. read, "Permission.IsGranted" .. write,
                 "Permission.IsGranted" .. read, "Permission.Request" .. read,
                 "Permission.IsGranted" .. write, "Permission.Request" .. write })

-- The screen stays on while a controller wants it.
local id = util.AddSleepTimeoutController()
util.SetSleepTimeoutController(id, 1, -1)
util.RemoveSleepTimeoutController(id)
local settings = driver.log()
assert(settings[1].text:find("sleepTimeout: -1 on pr 1", 1, true) and settings[2].text:find("sleepTimeout: -2", 1, true))
