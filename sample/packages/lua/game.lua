-- The game: it only starts one small module for each thing that the sample shows, and ticks them in this order.
-- A module may have Start(), Tick(dt), LateTick(dt), and Stop() for what it has begun outside the scene.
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

-- With those and the panels, these modules hold things of the scene: each visit of the world requires them anew.
local ofVisit = { assets = true, character = true, figure = true, players = true, streaming = true, visit = true }

local modules = {}

-- A mistake in one module is logged, and the others go on. Returns whether there was none, and the action's result.
local function attempt(action, argument)
    local isDone, result = xpcall(function() return action(argument) end, debug.traceback)
    if not isDone then Debug.LogError(result) end
    return isDone, result
end

local function tell(event, dt)
    for _, module in ipairs(modules) do
        if module[event] then attempt(module[event], dt) end
    end
end

local function load(name)
    local module = require(name)
    assert(type(module) == "table", name .. " doesn't return its table")
    return module
end

local function enterWorld()
    Scene.Load("world")
    modules = {}
    for _, name in ipairs(shown) do
        local isLoaded, module = attempt(load, name)
        if isLoaded then table.insert(modules, module) end
    end
    for _, module in ipairs(modules) do
        local isStarted = not module.Start or attempt(module.Start)
        if not isStarted then module.Tick, module.LateTick = nil, nil end   -- they would fail in every frame
    end
end

local function leaveWorld()
    tell("Stop")
    require("visit").End()
    GameUtil.RemoveAllResCache()
    GameUtil.ReleaseInstanceResource()   -- else a prop of the next map shows the mesh that one of its name has here
    for name in pairs(package.loaded) do
        if ofVisit[name] or name:find("^shown%.") or name:find("^panels%.") then package.loaded[name] = nil end
    end
end

function StartGame()
    GameUtil.UploadLogFile("sample")   -- the account's name, in a game with a login
    enterWorld()
end

-- F5 loads the world anew.
function TickGame(dt)
    if not Input.KeyWentDown(Key.F5) then return tell("Tick", dt) end
    leaveWorld()
    enterWorld()
end

function LateTickGame(dt) tell("LateTick", dt) end

function OnApplicationPause(paused)
end
