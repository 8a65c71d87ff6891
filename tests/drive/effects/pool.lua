--! options --lua @DRIVE@/effects/lua
-- The pool: its limit, budget and sweep, and end functions that use it.
local stage = require("stage")
local ends, play, dot, costly, pulse = stage.ends, stage.play, stage.dot, stage.costly, stage.pulse
local pool = FxCacheMan.Instance
local function slots() return FxCacheMan.GetCurLodCostLevelCount(1, 2) end
local function stop(...) for _, fx in ipairs{ ... } do fx:Stop(false) end end
stage.load()

-- One more than the limit lives; then the oldest of the lowest priority goes. Stable ones stand aside.
pool.maxFxCount = 2
pool.maxFxCount = 0
local kept = play(-1, dot, 0)
kept.Stable = true
local a, b, c = play(-1, dot, 5), play(-1, dot, 3), play(-1, dot, 3)
assert(GameUtil.GetCurFxNum() == 4 and not stage.request(dot, 2))
local evicted
b:SetEndLuaCallback(function() evicted = true end)
local d = play(-1, dot, 3)
assert(evicted and ends[a] + ends[c] + ends[kept] == 0 and GameUtil.GetCurFxNum() == 4)
stop(a, c, d)
pool.maxFxCount = 20

-- A stable one begins anew, and may be played again by its own end function.
kept:Play(0.1)
assert(ends[kept] == 1 and kept:IsPlaying())
kept:SetEndLuaCallback(function() kept:Play(-1) end)
driver.wait(10)
assert(kept:IsPlaying() and kept.gameObject.childCount == 1)
pool:GiveBack(kept)
pool:GiveBack(kept)
assert(not kept:IsPlaying() and GameUtil.GetFxNumInTypeOf(0) == 0)

-- Any other can't; one that stops itself again and comes back out of the pool is its new owner's.
a = play(-1)
a:SetEndLuaCallback(function() a:Play(-1) end)
stop(a)
assert(not a:IsPlaying())
a = play(-1)
local taken = {}
a:SetEndLuaCallback(function()
    stop(a)
    repeat table.insert(taken, (play(-1))) until taken[#taken] == a
end)
stop(a)
assert(a:IsPlaying() and a.gameObject.name == "fx" and GameUtil.GetCurFxNum() == #taken)
stop(unpack(taken))

-- A handle that is destroyed as its instance wakes leaves nothing behind.
local doomed = select(2, stage.request(pulse))
function PlayUISound() doomed:DestroyImmediate() end
doomed:GetComponent("FxOne"):Play(-1)
function PlayUISound() end
driver.wait()
assert(GameUtil.GetCurFxNum() == 0 and slots() == 0)

-- Parts can do the same as they are switched on and off, in a new instance as in one that is used again.
for _ = 1, 2 do
    local fx, object = stage.request(pulse)
    function PlayUISound() fx:Stop(false) end
    fx:Play(-1)
    function PlayUISound() end
    assert(not fx:IsPlaying() and object.childCount == 0 and GameUtil.GetCurFxNum() == 0)

    a = play(-1, pulse)
    function PlayUISound()
        function PlayUISound() end
        stop(a)
        taken = {}
        repeat table.insert(taken, (play(-1, pulse))) until taken[#taken] == a
    end
    stop(a)
    assert(a:IsPlaying() and a.gameObject.childCount == 1 and GameUtil.GetCurFxNum() == #taken)
    stop(unpack(taken))
end

-- What is destroyed at the end of this frame goes to no new owner, neither a handle nor an instance.
for _, doomed in ipairs{ function(object) return object end, function(object) return object:GetChild(0) end } do
    local old, object = play(-1)
    doomed(object):Destroy()
    stop(old)
    taken = {}
    for i = 1, 15 do taken[i] = play(-1) end
    driver.wait()
    for _, fx in ipairs(taken) do assert(not fx.isnil and fx.gameObject.childCount == 1) end
    stop(unpack(taken))
end

-- The budget has one slot for a costly effect; the effect level chooses its parts.
local function parts(level, needHighLod)
    local fx, object = stage.request(costly)
    fx:SetEffectLevel(level)
    fx:Play2(-1, needHighLod, 0)
    local shown = ""
    for i = 0, 2 do shown = shown .. (object:GetChild(0):GetChild(i).activeSelf and "x" or "-") end
    return shown, fx
end
for _ = 1, 2 do
    local shown, fx = parts(0, false)
    assert(shown == "xxx", "level 0 leaves them as the template has them")
    stop(fx)
end
local shownA, a = parts(-5, false)
local shownB, b = parts(2, false)
assert(shownA == "--x" and shownB == "-xx" and slots() == 1)
local shownC, c = parts(7, true)
assert(shownC == "xxx" and slots() == 2)
stop(b)
assert(slots() == 2)
c.gameObject:DestroyImmediate()
FxCacheMan.lodLevel = 1
stop(a)
a = play(-1, costly)
assert(slots() == 0 and FxCacheMan.LodIndex == -1)
stop(a)
FxCacheMan.HighLodLevel = 1
assert(FxCacheMan.LodIndex == -1)
FxCacheMan.lodLevel = 1
assert(FxCacheMan.LodIndex == 1)
assert(not pcall(FxCacheMan.SetMaxLodCostLevelCount, 2, 0, 1) and not pcall(FxCacheMan.GetCurLodCostLevelCount, 0, -1))

-- Whatever happens, every count comes back to 0. Scripts also hear of instances that are switched on and off.
local owned, act = {}, nil
local function any(action)
    local fx = #owned > 0 and owned[math.random(#owned)]
    if fx and not fx.isnil then action(fx) end
end
local actions = {
    function() any(function(fx) fx:Play(math.random() * 0.3 - 0.05) end) end,
    function() any(function(fx) fx:Stop(math.random(2) == 1) end) end,
    function() any(function(fx) fx.Stable = not fx.Stable end) end,
    function() any(function(fx) fx.gameObject:DestroyImmediate() end) end,
    function() any(function(fx) fx.gameObject:Destroy() end) end,
    function() any(function(fx) fx:SetParent(stage.eye) end) end,
    function() if stage.eye.childCount > 0 then stage.eye:GetChild(0):DestroyImmediate() end end,
}
function act()
    local action = actions[math.random(#actions + 4)]
    if action then return action() end
    GameUtil.PushFxoneType(math.random(0, 3))
    local fx = stage.request(({ dot, costly, pulse })[math.random(3)], math.random(3))
    if not fx then return end
    fx:SetEndLuaCallback(act)
    if math.random(5) > 1 then fx:Play(math.random() * 0.3) end
    table.insert(owned, fx)
    if #owned > 30 then
        local oldest = table.remove(owned, 1)
        if not oldest.isnil then pool:GiveBack(oldest) end
    end
end
math.randomseed(11)
local depth = 0
function PlayUISound()
    depth = depth + 1
    if depth < 5 then act() end
    depth = depth - 1
end
driver.log()
for i = 1, 3000 do
    act()
    if i % 10 == 0 then driver.wait() end
end
function PlayUISound() end
for _, fx in ipairs(owned) do if not fx.isnil then fx.gameObject:DestroyImmediate() end end
driver.wait()
assert(#driver.log() == 0 and GameUtil.GetCurFxNum() == 0 and slots() == 0)
for kind = 0, 3 do assert(GameUtil.GetFxNumInTypeOf(kind) == 0) end

-- After ten idle seconds one template goes in every sixtieth frame, with its instances.
local caches = Scene.Find("/FxCacheMan/assets")
driver.wait(590)
assert(caches.childCount == 3)
driver.wait(200)
assert(caches.childCount == 0 and driver.objects("FxInstance") == 0)

-- An effect may outlive its pool, also while its template loads.
local last, object = play(0.3)
object.parent = nil
pool.gameObject:DestroyImmediate()
driver.wait(30)
assert(ends[last] == 1 and object.isnil and GameUtil.GetCurFxNum() == 0)
