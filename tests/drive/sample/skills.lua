-- The fire burns; the keys 1 to 3 cast one skill at a time, whose effects all end.
--! options --lua @SAMPLE@/packages/lua
local skills = require("shown.skills")
driver.wait(function() return Scene.Find("walker") end)
driver.wait(60)
assert(Scene.Find("flames"):GetComponent("ParticleSystem").particleCount > 10 and GameUtil.GetCurFxNum() == 1)
driver.log()
local pool = Scene.Find("FxCacheMan")

for n, expected in ipairs({ "sparks", "charge bolt bolt_hit", "charge blast shake" }) do
    driver.key(tostring(n), true)
    driver.wait()
    driver.key(tostring(n), false)
    assert(not skills.Cast(1))
    local seen = { fire = true }
    local function note(name)
        if not seen[name] then table.insert(seen, name) end
        seen[name] = true
    end
    for _ = 1, 160 do
        driver.wait()
        for i = 0, pool.childCount - 1 do
            local handle = pool:GetChild(i)
            if handle.name == "fx" and handle.childCount > 0 then note(handle:GetChild(0).name) end
        end
        if Scene.Find("walker"):FindChild("charge") then note("charge") end
        if GameUtil.GetMainCamera().camShakeOffset:Length() > 0 then note("shake") end
    end
    assert(table.concat(seen, " ") == expected, table.concat(seen, " "))
    assert(GameUtil.GetCurFxNum() == 1)
end
for _, line in ipairs(driver.log()) do assert(line.kind == "Message", line.text) end
