-- Cutscenes and sounds that are cut off in the middle: switched off, destroyed, by a scene load, and by the client's end.
local d, u, ears, movies = require("dramas"), require("units"), require("ears"), require("movies")
local events = SoundEventMan.Instance
events:LoadBank("tones")

-- All of them below one object, each a few frames under way.
local function begin(onTimelineEnd)
    local all = d.object("all")
    local drama = d.event(all, "drama", "CGLuaDrama")
    d.event(d.event(drama, "trap", "CGLuaEventTrapTrigger"), "waiting")

    local path = d.object("path", all)
    d.object("from", path)
    d.object("to", path).position = u.v(0, 0, 9)
    path:AddComponent("CGPath")
    local mover = d.event(all, "mover", "CGCameraMove")
    mover:SetGameObject(all)
    mover:MoveOnPath("path", error)

    local show = d.load("show.prefab"):InstantiateWithParent(all.transform)
    GameUtil.PlayTimeLine(show, function() onTimelineEnd(all) end)

    local beat = d.event(all, "beat", "PlotMgr", { soundRes = ears.clip("800.wav") })
    beat:SetPlayer(d.load("hero.prefab"):InstantiateWithParent(all.transform))
    beat:AddEventItem(0).AnimList = { "@raise" }
    beat:Play()

    local movie = d.event(all, "movie", "VideoPlayer").gameObject:AddComponent("PlayMovieMgr")
    movie:Init(movies.path "corners.mp4")
    movie:RegisterCall(error)
    movie:Play()

    local voice = GameUtil.RequestSound(ears.path "600.ogg", "cg", 1)
    voice.transform:SetParent(all.transform, false)
    voice:Play(0, 0, false, 0, error)
    local emitter = d.event(all, "emitter", "SoundEventExtend", { event_name = "Play_loop", m_callBack = error })
    assert(emitter:HandleEvent(emitter.gameObject) > 0)
    d.event(all, "leaving", "QGUIEventPlaySound", { audioName = "unknown", trigger = 7 })

    driver.wait(5)
    assert(ears.listen() > 0.5)
    return all
end

local function destroy(object)
    if not object.isnil then object:DestroyImmediate() end
end
local cuts = {
    destroy,
    function(all) all:Destroy() end,
    function(all) all:SetActive(false) destroy(all) end,
    function(all) all:FindChild("show"):GetComponent("TimelineDirector"):Stop() destroy(all) end,
    function() Scene.Load("empty") end,
}
local afterwards = {
    function() end,
    destroy,
    function(all) if not all.isnil then all:SetActive(true) end end,
    function() d.object("new") end,
}
for i, cut in ipairs(cuts) do
    for k, after in ipairs(afterwards) do
        local ends = 0
        local all = begin(function(all)
            ends = ends + 1
            after(all)
        end)
        cut(all)
        driver.wait(2)
        assert(all.isnil and ends == 1, ("case %d, %d: %d ends"):format(i, k, ends))
        ears.silence()
        u.logged()
    end
end

GameUtil.PlayMovie(movies.path "corners.webm")
begin(destroy)   -- the client quits while all of them run
