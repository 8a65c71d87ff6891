-- The host's three skills. What each plays, when and where, stands in the tables in configs/.
local assets = require("assets")
local walker = require("shown.walker")

local skills = { names = {} }

local boltSpeed = 14   -- units a second
local tables
local templates = {}   -- by the path of an effect; they stay loaded
local steps = {}       -- of the skill that is being cast: { time, action }
local elapsed = 0      -- seconds since its start

local function pointOf(object, offset)
    return object.position + object.right * offset.x + object.up * offset.y + object.forward * offset.z
end

-- Plays an effect record as seen from an object, for its template's own duration unless one is given.
local function show(gfx, object, duration)
    local handle = GameUtil.RequestFx(gfx.FilePath)
    if not handle then return end
    local fx = handle:GetComponent("FxOne")
    local base = gfx.RefBone and object:FindChild(gfx.RefBone) or object
    fx:SetPosition(pointOf(base, gfx.Pos))
    fx:SetLocalEulerAngles(gfx.Rot + _Vector3Ctor_(0, object.eulerAngles.y, 0))
    if gfx.AsChild then fx:SetParent(base) end
    fx:Play(duration or templates[gfx.FilePath]:GetComponent("FxDuration").duration)
    return fx
end

-- What a skill's "Force" names happens when its last perform begins.
local forces = {}

-- Straight ahead, up to the first wall or hill.
function forces.shoot(skill, caster)
    local flight = tables:GetSubObjectSkill(skill.ID).PerformList[1]
    local gfx = tables:GetSkillGfx(flight.SkillGfxIDs[1])
    local from, direction = pointOf(caster, gfx.Pos), caster.forward
    local solid = 2 ^ LayerMask.NameToLayer("Terrain") + 2 ^ LayerMask.NameToLayer("Building")
    local _, hit = Physics.RayCastByVec(from, direction, skill.MaxDisplace, solid)
    local way = hit and math.max(hit.distance - 0.3, 0) or skill.MaxDisplace
    local bolt = show(gfx, caster, -1)
    if not bolt then return end
    bolt:SetEasyMove(_Vector3Ctor_(0, 0, boltSpeed / 30), direction)
    GameUtil.AddGlobalTimer(way / boltSpeed, true, function()
        bolt:SetEasyMove(_Vector3Ctor_(0, 0, 0), direction)
        bolt:Stop(true)
        local impact = show(tables:GetSkillGfx(flight.HitGfxID), caster)
        if impact then impact:SetPosition(from + direction * way) end
    end)
end

function forces.shake(_, caster)
    local jolts = NormalCameraEffectData.NormalCameraEffectData()
    jolts.shake_length, jolts.frequency, jolts.amplitude = 12, 22, _Vector3Ctor_(0.07, 0.12, 0)
    jolts.use_decay, jolts.decay_at = true, 3
    GameUtil.GetMainCamera():StartCameraShake(0, caster, jolts, 0)
end

-- Begins the skill n, 1 to 3. Returns false while another is being cast, or there is no host yet.
function skills.Cast(n)
    local host = walker.host
    local skill = host and next(templates) and #steps == 0 and tables:GetSkill(n)
    if not skill then return false end

    local function at(time, action) table.insert(steps, { time = time, action = action }) end
    local start, lastStart = 0, 0
    for _, perform in ipairs(skill.PerformList) do
        if perform.AnmName then at(start, function() host.figure:Play(perform.AnmName) end) end
        for _, id in ipairs(perform.SkillGfxIDs) do
            local gfx = tables:GetSkillGfx(id)
            if gfx then at(start + gfx.BornTime, function() show(gfx, host.object) end) end
        end
        start, lastStart = start + perform.TTL, start
    end
    for _, force in ipairs(skill.ForceParams) do at(lastStart, function() forces[force](skill, host.object) end) end
    at(skill.TTL, function() end)
    table.sort(steps, function(a, b) return a.time < b.time end)
    elapsed = 0
    return true
end

function skills.Start()
    tables = ECSkillManager.Create()
    assert(tables:Init())
    for n = 1, 3 do skills.names[n] = tables:GetSkill(n).Name end

    local paths = {}
    while tables:HasSkillGfx(#paths + 1) do
        table.insert(paths, (tables:GetSkillGfx(#paths + 1).FilePath:gsub("%.z3kext$", "")))
    end
    assets.Load(paths, function(...)
        for i, template in ipairs({ ... }) do templates[paths[i] .. ".z3kext"] = template end
    end)
end

function skills.Tick(dt)
    while steps[1] and steps[1].time <= elapsed do table.remove(steps, 1).action() end
    elapsed = elapsed + dt
end

return skills
