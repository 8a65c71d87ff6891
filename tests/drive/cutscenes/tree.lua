-- The order of a drama's events, its end and its release.
local d, u = require("dramas"), require("units")

--   play -- a -- (group) -- b, 0.25 s later -- trap
--        -- off (disabled) -- free
local drama = d.new("play")
local a = d.event(drama, "a")
local b = d.event(d.object("group", a), "b", "CGLuaEventShowText", { mDelayTime = 0.25, time = 0.25 })
local trap = d.event(b, "trap", "CGLuaEventTrapTrigger")
d.event(d.event(drama, "off", nil, { enabled = false }), "free")
u.heard("init:play:play")
driver.wait(3)
u.heard("start:a start:free")
assert(not b.gameObject.activeSelf)
a:Finish()
driver.wait()
u.heard("")
driver.wait()
u.heard("start:b")
driver.wait()
u.heard("release:b")
b:Finish()
driver.wait(2)
u.heard("start:trap update:trap update:trap")
trap:Finish()
drama.identity = "renamed"
driver.wait(3)
drama:Stop()
u.heard("finish:renamed:play")
drama:ReleaseResource()
drama:ReleaseResource()
u.heard("release:trap release:b release:free release:a")
u.logged()

-- What is due in the frame of a skip no longer starts.
local stage = d.object("stage")
drama = d.object("skipped", stage):AddComponent("CGLuaDrama")
a = d.event(drama, "a")
d.event(a, "b")
driver.wait(2)
a:Finish()
drama:Stop()
drama:ReleaseResource()
stage:Destroy()
driver.wait()
u.heard("init:skipped:skipped start:a finish:skipped:skipped release:a")

-- Events that end by themselves, and after how many frames of 1/8 s.
for _, case in ipairs({
    { "Continue", { continueTime = 0.5 }, 4 },
    { "PlayAni", {}, 80 },
    { "PlayAni", {}, 2, function(event) event:SetEndTime(0.25) end },
    { "PlayFx", { duration = 0.375 }, 3 },
    { "PlayFx", {}, 100 },
    { "Scale", { id = "x", time = 0 }, 1 },
    { "ScreenTint", {}, 1 },
    { "Shake", { time = 0.25 }, 3 },
    { "ShowText", { time = 0 }, 100 },
    { "PlayOther", {}, 100 },
    { "PlayOther", {}, 3, function(event)
        event:SetEvent(d.event(nil, "other", "CGLuaEventContinue", { continueTime = 0.125 }).gameObject)
    end },
}) do
    d.on.timed = case[4]
    local event, frames = d.event(d.new("timing"), "timed", "CGLuaEvent" .. case[1], case[2]), 0
    while frames < 100 and not event:IsFinish() do
        driver.wait()
        frames = frames + 1
    end
    assert(frames == case[3], case[1] .. " took " .. frames)
end
u.logged()

-- A tween waits for its event, and moves what the script says.
local moved = d.object("moved")
local event = d.event(d.new("tweening"), "tween", "CGLuaEventUITween", { mDelayTime = 0.5 })
local tween = event.gameObject:AddComponent("TweenPosition")
tween.to, tween.duration = u.v(4, 0, 0), 0.5
d.on.tween = function() event:SetTweenTransform(moved.transform) end
driver.wait(5)
u.at(moved, 2, 0, 0)
driver.wait(3)
assert(event:IsFinish())
u.at(event.gameObject, 0, 0, 0)

-- A tint gives its sprite the alpha of its curve.
local sprite = d.event(nil, "veil", "UISprite")
d.on.tint = function(tint) tint:SetUISprite(sprite) end
event = d.load("tint.prefab"):InstantiateWithParent(d.new("tinting").transform):GetComponent("CGLuaEventScreenTint")
driver.wait(2)
d.near(sprite.alpha, 0.25)
driver.wait(6)
assert(event:IsFinish() and sprite.alpha == 1)

-- A shake stays within its amplitude; one without time moves nothing.
for seconds, moves in pairs({ [0] = false, [0.25] = true }) do
    local shaken = d.object("shaken")
    d.on.shake = function(shake) shake:Shake(shaken, u.v(2, 0, 0), seconds) end
    d.event(d.new("shaking"), "shake", "CGLuaEventShake")
    driver.wait(4)
    assert((shaken.position.x ~= 0) == moves and math.abs(shaken.position.x) <= 1 and shaken.position.y == 0)
end

-- An event that creates a player shows tools the way to its place.
local place = d.object("place")
place.position = u.v(1, 2, 3)
d.event(nil, "marked", "CGLuaEventCreatePlayer", { initPos = place.transform })
local ways = 0
for _, line in ipairs(driver.gizmos()) do
    if line.color.g == 1 and line.color.r == 0 then ways = ways + 1 u.near(line.to, 1, 2, 3) end
end
assert(ways == 1)

-- Mistakes of the designer. In this order: the first one's drama reports its end a little later.
for _, case in ipairs({
    { "Drama can't have Event too:bad", function(bad) bad.gameObject:AddComponent("CGLuaEventCustomer") end },
    { "Could't not find WEventMove Component", function(bad) d.event(bad, "e", "CGLuaEventMove") end },
    { "not set EventScale id,e", function(bad) d.event(bad, "e", "CGLuaEventScale") end },
    { "path is null:e", function(bad) d.event(bad, "e", "WEventMove") end },
    { "no eventObj", function(bad) d.event(bad, "e", "WEventPlayOther") end },
}) do
    local text, make = unpack(case)
    make(d.new("bad"))
    driver.wait(2)
    u.logged(text)
end

-- A script that releases or destroys the drama inside an event's start.
pcall(u.heard, "")
drama = d.new("cut")
d.event(drama, "releasing", "CGLuaEventTrapTrigger")
d.event(drama, "destroying", "CGLuaEventTrapTrigger")
d.on.releasing = function() drama:ReleaseResource() end
d.on.destroying = function() drama.gameObject:DestroyImmediate() end
driver.wait(2)
u.heard("init:cut:cut start:releasing release:releasing start:destroying")
u.logged()
