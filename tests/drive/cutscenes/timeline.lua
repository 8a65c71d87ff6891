-- A timeline moves bones and sounds at its time, with stand-ins or with real players.
local d, u, ears = require("dramas"), require("units"), require("ears")
local function arm(object) return object:FindChild("arm").localPosition.y end
local function warnings()
    local texts = {}
    for _, line in ipairs(driver.log()) do table.insert(texts, line.text:match("[^\n]*")) end
    return table.concat(texts, "|")
end
local raise = d.load("raise.anim")
raise.name = "raise"

local show = d.load("show.prefab"):Instantiate()
local director = show:GetComponent("TimelineDirector")
GameUtil.PlayTimeLine(show, u.note("end"))
driver.wait(16)
d.near(arm(show:FindChild("first")), 0.75)
d.near(arm(show:FindChild("extra")), 0.2)   -- its clip lay between two frames
director.time = 0 / 0
director.time = 1.5
driver.wait()
d.near(arm(show:FindChild("first")), 5.5)
driver.log()
driver.wait(12)
u.heard("end")
assert(warnings() == "OnGraphStop = raise|OnPlayableDestroy = raise|timeline play end = show")
director:Play()
director:Stop()
u.heard("")
GameUtil.PlayTimeLine(show, function() u.note("destroyed")() end)
director:Play()
show:DestroyImmediate()
u.heard("destroyed")

-- The hero has a "raise" of its own, and stands where it lacks a clip.
show = d.load("show.prefab"):Instantiate()
local hero = d.load("hero.prefab"):Instantiate()
driver.wait()
d.load("lift.anim").name = "unknown"
GameUtil.ReplaceCgPlayers(show, ears.clip("400.wav"), hero)
assert(not show:FindChild("first").activeSelf and not show:FindChild("second").activeSelf and hero.parent == show)
u.at(hero, 3, 0, 0)
u.faces(hero, 90)
driver.wait(10)
d.near(arm(hero), 5)
ears.silence()
driver.wait(8)
ears.mono(400, 1)
d.near(arm(hero), -0.2)
show:SetActive(false)
ears.silence()

u.raises("has no ActionComponent", GameUtil.ReplaceCgPlayers, show, ears.clip("400.wav"), d.object("nobody"))
u.raises("no timeline in", GameUtil.ReplaceCgPlayers, hero, ears.clip("400.wav"))
u.raises("PlayTimeLine: #2 param must be function", GameUtil.PlayTimeLine, show, 1)
u.raises("Lua traceback:", GameUtil.PlayCG, 1)
assert(GameUtil.IsCanSkipCG(hero) == hero and GameUtil.GetCGDelaySkipSec(hero, 7) == 7)
driver.log()
GameUtil.PlayTimeLine(hero, 1)
assert(warnings() == "No timeline in obj =hero")

-- Slow motion blends to its scale, and leaves it.
local function frameTime()
    local clock = d.event(nil, "clock")
    driver.wait()
    return clock.mTotalTime
end
director = d.event(nil, "slowing", "TimelineDirector", { timeline = d.load("slowing") })
driver.wait(8)
local scale = 1 - 0.75 * director.time
d.near(frameTime(), 0.05 * scale)
driver.wait(60)
assert(not director.isPlaying)
d.near(frameTime(), 0.05 * 0.25, 1e-5)
driver.timescale(1)

local sources = {}
for i = 1, 3 do sources[i] = d.event(nil, "music", "AudioSource", { clip = ears.clip("400.wav") }) end
d.event(nil, "music", "PlayCGMusic", { m_musicList = sources })
ears.mono(400, 1)

local view = require("flat_view")
d.load("quad.prefab"):Instantiate()
local saved = d.event(nil, "day", "CGPlayerSkybox", { enabled = false })
driver.wait()
local day = { view.at(0, 0) }
saved:SaveMapDynData(nil)
local dusk = d.load("dusk.prefab"):Instantiate()
driver.wait(2)
view.shows(0, 0, { 255, 0, 0 })
saved.enabled = true
driver.wait(2)
view.shows(0, 0, { day[1], day[2], day[3] })
assert(saved:CopySceneToPrefab(dusk).name == "dusk")
u.logged()
