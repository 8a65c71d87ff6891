-- The crowded town of town.cpp, which gives it the table `bench`: the sample's island, figure and panels, and a server
-- that walks 200 players in circles before the camera.
local Character = require("character")
local messages = require("messages")
local chat, health, walker = require("shown.chat"), require("shown.health"), require("shown.walker")

local V = _Vector3Ctor_
local playerCount, effectCount, soundCount, chatLines = 200, 50, 32, 100
local reportFrames = 7   -- between two moves of a player, as the client reports its own
local speed = 1.3        -- units a second

-- The game

local players = {}
local frame = 0
local hasNews = false

Character.Watch(function(character)
    if character.isHost then return end
    local collider = character.object:AddComponent("CapsuleCollider")
    collider.center, collider.radius, collider.height = V(0, 0.9, 0), 0.3, 1.8
    table.insert(players, character.object)
end, function() end)

-- Where somebody is after so many seconds, and where they look.
local function placeOf(id, seconds)
    local radius = 1.5 + id % 3 / 2
    local angle = id + seconds * speed / radius
    local x, z = id % 20 * 0.7 - 7.5 + radius * math.sin(angle), math.floor(id / 20) * 0.9 + radius * math.cos(angle)
    return { x = x, y = 0, z = z }, math.floor(math.deg(angle) + 90) % 360
end

local function playEffect(name, id, seconds)
    local effect = GameUtil.RequestFx("arts/effects/" .. name .. ".prefab.z3kext"):GetComponent("FxOne")
    effect:SetPosition(players[id % playerCount + 1].position)
    effect:Play(seconds)
    return effect
end

local function say(number)
    chat.Show(ECChatUtility.ServerToText("[8fd3ff]Player " .. number .. ":[-] 有人一起去山洞吗？ [item 1]", Octets.Octets()))
end

-- A fifth of the effects burn on; each of the others lasts 40 frames, and one begins in every frame.
-- It all comes again after 1,000 frames.
local function bringNews()
    playEffect(frame % 2 == 0 and "sparks" or "bolt_hit", frame * 7, 40 / 60)
    if frame % 2 == 0 then health.Hit(players[frame * 13 % playerCount + 1], 1 + frame % 9, frame % 10 == 0) end
    if frame % 50 == 0 then say(frame) end
end

local modules = {}
for i, name in ipairs({ "scenery", "shadows", "health", "plates", "walker", "sounds", "camera", "hud", "chat" }) do
    modules[i] = require("shown." .. name)
end

local function tell(event, dt)
    for _, module in ipairs(modules) do
        if module[event] and (module ~= health or event == "Start") then module[event](dt) end   -- nobody is healed
    end
end

function TickGame(dt)
    tell("Tick", dt)
    if hasNews then bringNews() end
end
function LateTickGame(dt) tell("LateTick", dt) end

-- The server

local function send(name, list)
    local frames = {}
    for i, message in ipairs(list) do frames[i] = messages.Write(name, message):getBytes() end
    bench.send(messages.IdOf(name), table.concat(frames))
end

local function move(id, seconds)
    local place, direction = placeOf(id, frame / 60 + seconds)
    return { entity_id = id, PosInfo = place, FaceDir = direction, UseTime = math.floor(seconds * 1000) }
end

local function play(frames, run)
    for _ = 1, frames do
        frame = frame + 1
        local moves = {}
        for id = frame % reportFrames + 1, playerCount, reportFrames do table.insert(moves, move(id, reportFrames / 60)) end
        send("SCBroadCastPlayerMove", moves)
        run()
    end
end

-- The run

bench.rasterize(false)
Scene.Load("world")
tell("Start")
driver.wait(function() return walker.host and bench.connected() end)

local entities = {}
for id = 1, playerCount do entities[id] = { entity_id = id, pos = { pos = placeOf(id, 0), dir = 0 } } end
send("SCNewEntity", entities)
driver.wait(function() return #players == playerCount end)

FxCacheMan.Instance.maxFxCount = 2 * effectCount
for i = 1, effectCount / 5 do playEffect("fire", i * 19, -1) end
local steps = GameUtil.SyncLoad("sound/step.wav.z3kext")
for i = 2, soundCount do   -- the first is the music
    local source = players[i]:AddComponent("AudioSource")
    source.clip, source.loop, source.spatialBlend = steps, true, 1
    source:Play()
end
for i = 1, chatLines do say(i) end

hasNews = true
play(240, driver.wait)
bench.start(playerCount, #players[1]:FindChild("body"):GetComponent("SkinnedMeshRenderer").bones)
play(3 * 1000, bench.measure)
assert(math.abs(FxCacheMan.Instance:GetCurFxNum() - effectCount) <= 2, FxCacheMan.Instance:GetCurFxNum() .. " effects")
for i = 2, soundCount do assert(players[i]:GetComponent("AudioSource").isPlaying, "sound " .. i .. " has ended") end
bench.reportTimes(1000)

-- Without news: everybody is on a long way, and the effects last.
hasNews = false
local moves = {}
for id = 1, playerCount do
    moves[id] = move(id, 0)
    moves[id].PosInfo.z, moves[id].FaceDir = moves[id].PosInfo.z - 8, 180
    moves[id].UseTime = 6000
end
send("SCBroadCastPlayerMove", moves)
for i = 1, effectCount * 4 / 5 do playEffect("fire", i * 3, -1) end
driver.wait(240)
for _ = 1, 100 do bench.measure() end
bench.reportAllocations()

for _, entry in ipairs(driver.log()) do assert(entry.kind ~= "Error" and entry.kind ~= "Exception", entry.text) end
bench.rasterize(true)
hasNews = true
play(1, driver.wait)
