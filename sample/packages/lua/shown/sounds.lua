-- What is heard: music, which M fades out and starts again; steps and blows; and the brook under the bridge, an
-- ambient zone that swells as one comes near. sample/media has the recipes and the banks' sources.
local Character = require("character")
local assets = require("assets")
local panel = require("panel")

local sounds = {}

local events

local function playMusic()
    events:MarkSoundOneToBgm(events:PlaySound("Play_music"))
end

-- The listener of events hangs below the camera, and is kept over the point that the camera follows.
local function placeListener()
    local listener = GameObject.New("listener")
    listener.transform:SetParent(Scene.FindWithTag("MainCamera").transform, false)
    listener:AddComponent("SoundListener")
    listener:AddComponent("AudioListenerDisController").heightWeightRate = 0
    listener:AddComponent("EventHostListener")
end

-- A clip of the package "sound" on a pooled voice at an object, heard from the camera.
function sounds.PlayAt(object, clip)
    local voice = GameUtil.RequestSound("sound/" .. clip .. ".wav.z3kext", SoundCacheMan.Instance.ENVIRONMENT, 200)
    if not voice then return end
    voice.gameObject.position = object.position
    voice.maxDistance = 30
    voice:Play(0, 0, false, 1)
end

local function makeBrook(template)
    local place = template:Instantiate().position
    local circle, radius = 1, 18
    events:SpawnNewAudioPlantingGo(place.x, place.y, place.z, "Play_brook", "Stop_brook", "brook_distance", true, circle,
        radius, 0, 0, 0, false)
end

Character.Watch(function(character)
    if character.isHost then character.figure.onStep = function(object) sounds.PlayAt(object, "step") end end
end, function() end)

function sounds.Start()
    events = SoundEventMan.Instance
    events:LoadBank("valley")
    placeListener()
    playMusic()
    assets.Load("models/brook/brook.prefab", makeBrook)
end

function sounds.Tick()
    if not Input.KeyWentDown(Key.M) or panel.IsTyping() then return end
    if events:GetBgmSoundOne() then events:MakeStateToNull() else playMusic() end
end

function sounds.Stop()
    events:MakeStateToNull()
    events:ClearAudioPlantingGo()
end

return sounds
