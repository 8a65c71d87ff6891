--! options --lua @DRIVE@/effects/lua
-- One effect from its request to its end, and the next one on the same instance.
local stage = require("stage")
local V, seen, near, ends, play = stage.V, stage.seen, stage.near, stage.ends, stage.play
local black, red, green = "0 0 0", "255 0 0", "0 255 0"
local pool = FxCacheMan.Instance

-- While the template loads: placement waits, a time that is over ends the play, and no time means the template's.
local over = stage.request()
over:SetEndLuaCallback(function() ends[over] = 1 end)
over:Play2(1, false, 3)
local fx, object = play(-1)
fx:SetPosition(V(5, 0, 0))
assert(object.childCount == 0 and fx:IsPlaying())
driver.wait(15)
assert(ends[over] == 1 and seen(5, 0) == red and seen(0, 0) == black)
driver.wait(20)
assert(ends[fx] == 1 and seen(5, 0) == black and object.name == "fx_del" and object.parent.name == "unused FxOne")

-- What fails to load ends its plays, and is refused from then on.
for _, path in ipairs{ "arts/none.prefab.z3kext", "arts/red.png.z3kext" } do
    fx = play(-1, path)
    driver.wait(10)
    assert(ends[fx] == 1 and GameUtil.RequestFx(path) == nil and GameUtil.GetCurFxNum() == 0, path)
end
assert(select(2, pcall(GameUtil.RequestFx, {})):find("RequestFx: param 1 must be string"))

-- No play inherits anything from the one before.
local function looks()
    local fx, object = play(-1)
    fx:SetEasyMove(V(0, 0, 0.2), V(1, 0, 0))
    driver.wait(40)
    local dot = object:GetChild(0)
    local system = dot:GetComponent("ParticleSystem")
    local text = table.concat({ seen(4, 0), seen(2, 3), seen(-2, 3), system.maxParticles, system.simulationSpeed,
                                dot.layer, dot:GetChild(0).layer }, ", ")
    fx:Stop(false)
    driver.wait()
    assert(seen(4, 0) == black and seen(2, 3) == black)
    return text
end
local usual = table.concat({ red, green, black, 10, 2, 0, 4 }, ", ")
assert(looks() == usual, looks())
for name, abuse in pairs{
    fade = function()
        local fx = play(-1)
        driver.wait(5)
        fx:Stop(true)
        driver.wait(10)
        assert(ends[fx] == 0 and seen(0, 0) == black)
        driver.wait(7)
        assert(ends[fx] == 1)
    end,
    layer = function()
        local fx, object = stage.request()
        object.layer = 9
        fx:Play(0)
        assert(object:GetChild(0):GetChild(0).layer == 9)
    end,
    speed = function()
        local fx, object = play(0)
        fx:SetSpeed(0)
        assert(object:GetChild(0):GetComponent("ParticleSystem").simulationSpeed == 0)
    end,
    hidden = function()
        pool.RenderHide = true
        play(0.2)
        pool.RenderHide = false
        driver.wait(5)
        assert(seen(0, 0) == black)
    end,
    rank = function()
        Performance.FXRank = 0.5
        for _ = 1, 2 do
            local fx, object = play(-1)
            assert(object:GetChild(0):GetComponent("ParticleSystem").maxParticles == 5)
            fx:Stop(false)
        end
        Performance.FXRank = 1
    end,
    dead = function()
        local first, second = stage.request(), stage.request()
        for _, fx in ipairs{ first, second } do
            fx:SetPosition(V(-8, 0, 0))
            fx:Stop(false)
            fx:SetParent(stage.eye)
            fx:Play(-1)
        end
    end,
} do
    abuse()
    driver.wait(15)
    assert(looks() == usual, name)
end

-- Both animation players begin anew at each play, at that play's speed, and stand still while their instance is idle.
local rising = "arts/rising.prefab.z3kext"
stage.request(rising):Stop(false)
driver.wait(10)
for _, speed in ipairs{ 1, 3, 1 } do
    fx, object = stage.request(rising)
    fx:SetSpeed(speed)
    fx:Play(-1)
    local byClip, byState = object:FindChild("rising/by clip/part"), object:FindChild("rising/by state/part")
    local function risen() return near(byClip.localPosition, 0, speed, 0) and near(byState.localPosition, 0, speed, 0) end
    driver.wait(15)
    assert(risen(), speed)
    fx:Stop(false)
    driver.wait(5)
    assert(risen(), speed)
end

-- So do a sheet that plays once, a timed warning and what is delayed, also within something delayed and after a play
-- that was cut short.
local burst = "arts/burst.prefab.z3kext"
stage.request(burst):Stop(false)
driver.wait(10)
for _, steps in ipairs{ 5, 5, 1, 5, 3, 5 } do
    fx, object = play(-1, burst)
    local shown = {}
    for step = 1, steps do
        driver.wait(6)
        shown[step] = ""
        for _, part in ipairs{ "once", "late", "late/later", "warning/area" } do
            shown[step] = shown[step] .. (object:FindChild("burst/" .. part).activeInHierarchy and "x" or "-")
        end
    end
    shown = table.concat(shown, " ")
    assert(shown == ("x--- ---- -x-x -x-- -xx-"):sub(1, #shown), shown)
    fx:Stop(false)
end

-- Placement, in its order.
local base = GameObject.New("base")
base.position, base.eulerAngles = V(1, 0, 0), V(0, 90, 0)
fx, object = stage.request()
fx:SetParent(base)
fx:SetLocalPosition(V(0, 0, 0))
fx:SetForwardBy(base, 0)
fx:SetLocalScale(V(2, 2, 2))
fx:Play(-1)
local dot = base:GetChild(0)
assert(near(dot.position, 1, 0, 0) and near(dot.forward, 1, 0, 0) and near(dot.localScale, 2, 2, 2))
fx:MakeRot(V(0, 90, 0))
assert(near(dot.forward, 0, 0, -1))
fx:SetForwardBy(base, -1)
assert(near(dot.forward, 0, 1, 0))
fx:LockToOriginRot(V(0, -90, 0))
driver.wait()
assert(near(dot.forward, -1, 0, 0))
object:DestroyImmediate()
driver.wait()
assert(dot.isnil and GameUtil.GetCurFxNum() == 0)

fx, object = play(-1)
object.position = V(3, 4, 5)
fx:SetAlwaysLookAtCamera(true)
driver.wait(2)
local rig = GameUtil.GetMainCamera().camMain.transform.position
local way = math.sqrt((rig.x - 3) ^ 2 + (rig.y - 4) ^ 2 + (rig.z - 5) ^ 2)
assert(near(object.forward, (rig.x - 3) / way, (rig.y - 4) / way, (rig.z - 5) / way))

-- A follower stands until its place is 0.45 away, then catches up.
local follower = GameObject.New("follower")
follower:AddComponent("FxFollowingTarget"):Init(base.transform, 0.2, 6, V(0, 1, 2))
base.position = V(1.4, 0, 0)
driver.wait(3)
assert(near(follower.position, 3, 1, 0))
base.position = V(2, 0, 0)
driver.wait()
assert(near(follower.position, 3.1, 1, 0))
driver.wait(30)
assert(near(follower.position, 4, 1, 0))

dot = object:GetChild(0)
GameUtil.SetParticleSystemMaxPatricles(dot, 3.9)
GameUtil.MakeParticleSystemReplay(dot)
assert(dot:GetComponent("ParticleSystem").particleCount == 0)
driver.wait(2)
assert(dot:GetComponent("ParticleSystem").particleCount == 3)
assert(select(2, pcall(GameUtil.MakeParticleSystemReplay, 7)):find("Lua traceback:"))
