-- The log file: begun for an account, filled every 60th frame.
local folder = EntryPoint.AssetsPath .. "/logs"
local function log()
    local name = io.popen("ls '" .. folder .. "'"):read("*a"):match("(%d+%.txt)\n")
    return name and io.open(folder .. "/" .. name):read("*a") or ""
end
local function waitFor(expected)
    driver.wait(60)
    driver.wait(function() return log():gsub("%d+/%d+/%d+ %d+:%d+:%d+: ", ""):find(expected, 1, true) end)
end

EntryPoint.WriteLogFile, EntryPoint.WriteLogLevel = true, 4
GameUtil.LogToFile("put aside")
GameUtil.LogAllMsgToFile()
assert(not io.open(folder), "there is no log before the account is known")

GameUtil.UploadLogFile("ann")
GameUtil.SetDebugLogMask(1)
GameUtil.LogInCSharp(1, "battle")
GameUtil.LogInCSharp(2, "other")
GameUtil.CloseMaskLogMgr()
GameUtil.LogInCSharp(1, "late")
GameUtil.LogAllMsgToFile()
waitFor(":\nLog In Zx :battle\nput aside\n")
assert(log():find("^%d%d%d%d/%d%d/%d%d %d%d:%d%d:%d%d: %[systeminfo%] platform=.*deviceName="), log())

-- Stamps are on the 12-hour clock.
driver.step(3600)
for hour = 1, 24 do
    print("an hour later")
    driver.wait()
end
driver.step(1 / 60)
waitFor("an hour later")
local hours = {}
for hour in log():gmatch(" (%d%d):%d%d:%d%d: LUA:an hour") do hours[hour] = true end
assert(hours["12"] and hours["01"] and not hours["00"] and not hours["13"], log())

GameUtil.ReleaseAll()
driver.wait()
print("after the release")
waitFor("LUA:after the release\n")
