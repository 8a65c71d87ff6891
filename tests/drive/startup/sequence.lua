-- What the host calls from its start to the first frames of the game. A preload of several frames gets one call in each.
--! options --lua @DRIVE@/startup/lua --set UserName=anna --set Password=secret --set ServerIP=10.0.0.1
--! options --set ServerPort=29000 --set ServerID=7 --set CreateConsole=true --set IsOffline=true --set IsAutoTest=true
--! options --set EnableLuaHotUpdate=true --set IsSteamBetaVersion=true --set LuaCheckingLevel=1
driver.wait(2)
for i, call in ipairs(called) do
    called[i] = call:gsub("(SetLocalIpAddr).*", "%1")   -- of this machine
end
local expected = [[
2 preload 1
2 step
3 step
4 step
5 step
6 SetUserName anna secret 10.0.0.1 29000 7
6 SetCreateConsole true
6 SetOffline true
6 SetAutoUITest true
6 SetBeta false
6 SetLuaHotUpdate true
6 SetLocalIpAddr
6 SetIsSteamBetaVersion true
6 GetGameDataSendFilter
6 GetDontReleaseResPath
7 StartGame
8 TickGame 0.016666667535901
8 LateTickGame 0.016666667535901
9 TickGame 0.016666667535901
9 LateTickGame 0.016666667535901]]
assert(table.concat(called, "\n") == expected, table.concat(called, "\n"))

local config = require("EntryPointConfig")
assert(config.SepFile == true and config.AssetsPath == EntryPoint.AssetsPath)
assert(config.LuaPath == EntryPoint.LuaPath and config.BackupAssetsPath == "assets://res_base")
assert(GameUtil.EnableTick and GameUtil.ofScripts)
