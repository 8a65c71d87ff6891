-- A part of the scripts fails or is missing while the client starts: what is logged, which call was the last, and whether
-- the game starts all the same.
--! options --lua @DRIVE@/startup/lua
--! case Types.Rect fails: --set UserName=Types.Rect
--! case preload fails: --set UserName=preload
--! case step fails: --set UserName=step
--! case GetGameDataSendFilter fails: --set UserName=GetGameDataSendFilter
--! case GetDontReleaseResPath fails: --set UserName=GetDontReleaseResPath
--! case StartGame fails: --set UserName=StartGame
--! case no step: --set UserName=step --set Password=missing
--! case no SetOffline: --set UserName=SetOffline --set Password=missing
local cases = {
    ["Types.Rect"]                    = { "Types.Rect fails" },
    ["preload"]                       = { "preload fails", last = "preload" },
    ["step"]                          = { "step fails", last = "step" },
    ["step missing"]                  = { "attempt to call a boolean value", last = "preload" },
    ["GetGameDataSendFilter"]         = { "GetGameDataSendFilter fails", last = "GetGameDataSendFilter" },
    ["GetDontReleaseResPath"]         = { "GetDontReleaseResPath fails", last = "GetDontReleaseResPath" },
    ["SetOffline missing"]            = { "attempt to call a nil value (global 'SetOffline')", last = "StartGame", starts = true },
    ["StartGame"]                     = { "StartGame fails", last = "StartGame", starts = true },
}
local name = EntryPoint.UserName .. (EntryPoint.Password == "missing" and " missing" or "")
local case = cases[name]

local errors = {}
for _, entry in ipairs(driver.log()) do
    if entry.kind == "Error" then errors[#errors + 1] = entry.text end
end
assert(#errors > 0 and errors[1]:find(case[1], 1, true), errors[1])
assert(driver.started() == (case.starts or false))

local last = called and called[#called]
assert(case.last == (last and last:match("^%d+ (%S+)")), last)
driver.wait(3)
assert((called and called[#called] ~= last or false) == driver.started(), "frames reach the scripts of a started game only")
