-- The store's login and its limit of play time, which tells its decisions by message.
--! options --set storeClientId=ours
local function calls()
    local lines = {}
    for _, call in ipairs(driver.calls()) do
        lines[#lines + 1] = call.class .. "." .. call.name
        for _, argument in ipairs(call.arguments) do lines[#lines] = lines[#lines] .. " " .. tostring(argument) end
    end
    return table.concat(lines, ", ")
end

driver.calls()
GameUtil.InitSDK()
local found = calls()
assert(found == "StoreLogin.Init ours, PlayTimeLimit.Init ours false Boot OnPlayTimeLimit", found)

local verified = 0
function VerifyAntiAddiction() verified = verified + 1 end
driver.log()
for _, text in ipairs({ "500 welcome", "1000", "9002 who are you?", "1050 late", "?" }) do
    driver.message("Boot", "OnPlayTimeLimit", text)
end
assert(calls() == "", "messages come with the next frame")
driver.wait()
assert(calls() == "PlayTimeLimit.EnterGame, PlayTimeLimit.LeaveGame" and verified == 1)
assert(driver.log()[1].text == "code: 500 error Message: welcome")
