-- Scripts that write down what the host calls, and in which frame. The tests that start with them let one function fail
-- (`--set UserName=NAME`), or leave it out (`--set Password=missing` besides).
called = {}
local broken, isMissing = EntryPoint.UserName, EntryPoint.Password == "missing"

local function note(name, ...)
    local words = { driver.frame(), name }
    for i = 1, select("#", ...) do words[#words + 1] = tostring((select(i, ...))) end
    called[#called + 1] = table.concat(words, " ")
    if name == broken then error(name .. " fails") end
end

for _, name in ipairs({ "SetUserName", "SetCreateConsole", "SetOffline", "SetAutoUITest", "SetBeta", "SetLuaHotUpdate",
                        "SetLocalIpAddr", "SetIsSteamBetaVersion", "StartGame", "StartQHVEditor", "TickGame",
                        "LateTickGame" }) do
    if name ~= broken or not isMissing then
        _G[name] = function(...) note(name, ...) end
    end
end
function GetGameDataSendFilter() note("GetGameDataSendFilter") return { 27 } end
function GetDontReleaseResPath() note("GetDontReleaseResPath") return "no table" end

note("preload", require("EntryPointConfig").LuaCheckingLevel)
if broken == "step" and isMissing then return end
local steps = 0
return function()
    steps = steps + 1
    note("step")
    return steps == 4
end
