-- Cutscenes around the host. C plays a drama, whose steps are carried out below; T plays a timeline with the host in its
-- first role. Both templates are laid out around their origin, and put where the host stands.
local assets = require("assets")
local health = require("shown.health")
local panel = require("panel")
local realm = require("shown.realm")
local visit = require("visit")
local walker = require("shown.walker")

local cutscenes = { isPlaying = false }

local lines = { "Welcome, traveller!" }
local eyelids, director, showPanels, curtain

local function stage(template)
    walker.host:Stop()
    local object = template:Instantiate()
    object.position, object.rotation = walker.host.object.position, walker.host.object.rotation
    return object
end

-- By kind of event. What `start` leaves in the event's table is there again in `release`.
local start, release = {}, {}

function start.CGLuaEventMove(_, move)
    move.mPath.gameObject:GetComponent("CGPath"):InitPathPoints()   -- it has moved since it was created
end

function start.CGLuaEventPlayAni(data, event)
    local figure = walker.host.figure
    figure:Play(data.animation)
    event:SetEndTime(figure.actions:GetAnimationTimeLength(data.animation))
end

function start.CGLuaEventShowText(data)
    data.subtitle = panel.Template("subtitle"):InstantiateWithParent(GUIRoot.GetQGUIRootObj().transform)
    panel.Find(data.subtitle, "line", "Text").text = lines[data.resourceID]
end

function release.CGLuaEventShowText(data)
    if data.subtitle then data.subtitle:Destroy() end
    data.subtitle = nil   -- this kind is released twice
end

function DramaEvent_Start(data, kind, _, event) start[kind](data, event) end

function DramaEvent_Release(data, kind)
    if release[kind] then release[kind](data) end
end

-- A drama has the camera and the screen to itself. The curtain is invisible: touches would still walk the host and turn
-- the rig that is switched off.
function Drama_Init()
    GameUtil.GetMainCamera().enabled = false
    showPanels = panel.HideAll()
    curtain = panel.Template("curtain"):InstantiateWithParent(GUIRoot.GetQGUIRootObj().transform)
    health.ShowBars(false)
end

local function giveScreenBack()
    if not showPanels then return end
    GameUtil.GetMainCamera().enabled = true
    curtain:Destroy()
    showPanels()
    showPanels = nil
    health.ShowBars(true)
end

function Drama_Finish(_, drama)
    drama:ReleaseResource()
    drama.gameObject:Destroy()
    eyelids:Destroy()
    giveScreenBack()
    cutscenes.isPlaying = false
end

local function playDrama(template, lids)
    cutscenes.isPlaying = true
    eyelids = lids:InstantiateWithParent(walker.host.object:FindChild("head").transform)
    stage(template)
end

local function playTimeline(template, voice)
    cutscenes.isPlaying = true
    local object, host = stage(template), walker.host.object
    local home = host.parent
    director = object:GetComponent("TimelineDirector")
    GameUtil.ReplaceCgPlayers(object, voice, host)
    GameUtil.PlayTimeLine(object, visit.Bound(function()
        host.transform:SetParent(home and home.transform, true)
        object:Destroy()
        cutscenes.isPlaying = false
    end))
end

local function load(paths, play)
    assets.Load(paths, function(...)
        local isWorldShown = not realm.isOpen and GameUtil.GetMainCamera().camera.gameObject.activeSelf
        if isWorldShown and not cutscenes.isPlaying then play(...) end
    end)
end

function cutscenes.Tick()
    if not walker.host then return end
    if Input.KeyWentDown(Key.C) and not panel.IsTyping() then
        load({ "scenes/greeting.prefab", "models/eyelids/eyelids.prefab" }, playDrama)
    elseif Input.KeyWentDown(Key.T) and not panel.IsTyping() then
        load({ "scenes/strike.prefab", "sound/step.wav" }, playTimeline)
    end
end

function cutscenes.Stop()
    giveScreenBack()
    if not director or director.isnil then return end
    -- Slow motion would outlast the scene: skip to the end of the clip that brings full speed back.
    local fullSpeed = director.timeline.tracks[3].clips[2]
    director.time = fullSpeed.start + fullSpeed.duration
    director:RebuildGraph()
end

return cutscenes
