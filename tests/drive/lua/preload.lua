-- The least that the client asks of its scripts. A driver script replaces the globals that it wants to watch.
for _, name in ipairs({ "SetUserName", "SetCreateConsole", "SetOffline", "SetAutoUITest", "SetBeta", "SetLuaHotUpdate",
                        "SetLocalIpAddr", "SetIsSteamBetaVersion", "StartGame", "TickGame", "LateTickGame",
                        "OnApplicationPause", "OnScreenSizeChange", "OnClickScreen", "OnTouchDown", "OnTouchMoved",
                        "OnTouchDownInUI", "OnTouchMovedInUI", "OnTouchUp", "OnTouchZoom", "OnKeyboard", "OnYawChanged",
                        "SendPlayerMove" }) do
    _G[name] = function() end
end
function GetGameDataSendFilter() return {} end
function GetDontReleaseResPath() return {} end

return function() return true end
