-- The game: it only starts one small module for each thing that the sample shows, and ticks them in this order.
-- A module may have Start(), Tick(dt) and LateTick(dt).
local shown = {
    "shown.scenery",
    "shown.shadows",
    "shown.balloon",
    "shown.health",
    "shown.plates",
    "shown.walker",
    "shown.wanderers",
    "shown.spectators",
    "shown.rider",
    "shown.dummies",
    "shown.guard",
    "shown.fire",
    "shown.skills",
    "shown.warnings",
    "shown.dash",
    "shown.sounds",
    "shown.board",
    "shown.afterimages",
    "shown.camera",
    "shown.cutscenes",
    "shown.mood",
    "shown.weather",
    "shown.looks",
    "shown.hud",
    "shown.account",
    "shown.chat",
    "shown.sandbox",
    "shown.realm",
}

local modules = {}

local function tell(event, dt)
    for _, module in ipairs(modules) do
        if module[event] then module[event](dt) end
    end
end

function StartGame()
    GameUtil.UploadLogFile("sample")   -- the account's name, in a game with a login
    Scene.Load("world")
    for i, name in ipairs(shown) do modules[i] = require(name) end
    tell("Start")
end

function TickGame(dt) tell("Tick", dt) end
function LateTickGame(dt) tell("LateTick", dt) end

function OnApplicationPause(paused)
end
