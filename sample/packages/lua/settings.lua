-- What the host tells before the game starts, and what it asks.
settings = {}

function SetUserName(userName, password, serverIP, serverPort, serverID)
    settings.userName, settings.serverIP = userName, serverIP
    settings.serverPort, settings.serverID = serverPort, serverID
end

function SetCreateConsole(on) settings.console = on end
function SetOffline(on) settings.offline = on end
function SetAutoUITest(on) settings.autoTest = on end
function SetBeta(on) settings.beta = on end
function SetLuaHotUpdate(on) settings.hotUpdate = on end
function SetLocalIpAddr(address) settings.localAddress = address end
function SetIsSteamBetaVersion(on) settings.steamBeta = on end

function GetGameDataSendFilter() return {} end
-- All panels share this picture; each would read it anew when it is first opened.
function GetDontReleaseResPath() return { "surfaces/hud.atlas.png.z3kext" } end

-- Names a callback in the log when it fails.
function FormatFunctionInfo(f)
    local info = debug.getinfo(f, "S")
    return info.short_src .. ":" .. info.linedefined
end
