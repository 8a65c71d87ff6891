-- The keys 1 to 3 cast one skill at a time, which hits the dummies and leaves nothing behind. The fire burns, the guard
-- throws his hawk, and the rider's horse heads where he does.
--! options --lua @SAMPLE@/packages/lua
local skills, health = require("shown.skills"), require("shown.health")
driver.wait(function() return Scene.Find("walker") and Scene.Find("dummy 1") and Scene.Find("guard") end)
driver.wait(60)
assert(Scene.Find("flames"):GetComponent("ParticleSystem").particleCount > 10 and GameUtil.GetCurFxNum() == 1)
driver.log()
local pool, dummy, guardsDummy = Scene.Find("FxCacheMan"), Scene.Find("dummy 1"), Scene.Find("dummy 4")
local place = dummy.position

for n, case in ipairs({ { "sparks jolt", 70 }, { "charge bolt bolt_hit jolt", 30 }, { "charge beam blast shake push" } }) do
    driver.key(tostring(n), true)
    driver.wait()
    driver.key(tostring(n), false)
    assert(not skills.Cast(1))
    local eye = Scene.FindWithTag("MainCamera")
    local rest = eye.position
    local seen = { fire = true }
    local function note(name)
        if not seen[name] then table.insert(seen, name) end
        seen[name] = true
    end
    for _ = 1, 200 do
        driver.wait()
        for i = 0, pool.childCount - 1 do
            local handle = pool:GetChild(i)
            if handle.name == "fx" and handle.childCount > 0 then note(handle:GetChild(0).name) end
        end
        if Scene.Find("walker"):FindChild("charge") then note("charge") end
        for _, name in ipairs({ "bolt", "beam" }) do
            if Scene.Find("/" .. name) then note(name) end
        end
        if GameUtil.GetMainCamera().camShakeOffset:Length() > 0 then note("shake") end
        if GameUtil.DistanceH(dummy:FindChild("body").position, dummy.position) > 0.01 then note("jolt") end
        if seen.shake and GameUtil.Distance(eye.position, rest) > 0.6 then note("push") end
    end
    assert(table.concat(seen, " ") == case[1], table.concat(seen, " "))
    assert(health.Of(dummy) == case[2] and GameUtil.GetCurFxNum() == 1 and not Scene.Find("/bolt") and not Scene.Find("/beam"))
end
assert(GameUtil.DistanceH(dummy.position, place) > 2 and dummy:FindChild("body").up.y < 0.2, "it lies where it slid")
assert(health.Of(guardsDummy) == 75 and Scene.Find("@curveBullet"))
driver.wait(180)
assert(GameUtil.DistanceH(dummy.position, place) == 0 and health.Of(dummy) == 100 and dummy:FindChild("body").up.y > 0.99)

local horse, horseman = Scene.Find("horse"), Scene.Find("horseman")
for _ = 1, 20 do
    driver.wait(30)
    local off = GameUtil.CalcAngleFromForward(horse:FindChild("body").forward, horseman.forward)
    assert(math.abs(off) < 35 and horseman.parent.name == "seat", off)
end
assert(Scene.Find("dust"))
for _, line in ipairs(driver.log()) do assert(line.kind == "Message", line.text) end
