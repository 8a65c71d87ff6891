-- The host's attack and three skills: a swing, a bolt that flies on an arc, and a beam that ends in a blast. Each aims at
-- the nearest dummy within its reach. What each plays, when and where, stands in the tables in configs/.
local assets = require("assets")
local dummies = require("shown.dummies")
local visit = require("visit")
local walker = require("shown.walker")

local skills = { names = {} }

local V = _Vector3Ctor_
local boltSpeed = 11   -- units a second
local beamGfx = 6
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

-- The ground where a skill without a target ends: straight ahead, at most up to the first wall or hill.
local function groundAhead(caster, reach)
    local solid = 2 ^ LayerMask.NameToLayer("Terrain") + 2 ^ LayerMask.NameToLayer("Building")
        + 2 ^ LayerMask.NameToLayer("SmallBuilding")
    local _, hit = Physics.RayCastByVec(caster.position + V(0, 1, 0), caster.forward, reach, solid)
    local point = caster.position + caster.forward * (hit and math.max(hit.distance - 0.3, 0) or reach)
    return V(point.x, GameUtil.GetNavMeshHeight(point), point.z)
end

local function explode(gfxId, caster, point, radius, damage)
    local fx = show(tables:GetSkillGfx(gfxId), caster)
    if fx then fx:SetPosition(point) end
    dummies.Strike(caster, point, dummies.Circle(radius), damage)
end

-- What a skill's "Force" names happens when its last perform begins. `target` is a dummy's object, or nil.
local forces = {}

function forces.swing(skill, caster)
    dummies.Strike(caster, caster.position, dummies.Fan(skill.MaxDisplace, 140), 30)
end

function forces.shoot(skill, caster, target)
    local flight = tables:GetSubObjectSkill(skill.ID).PerformList[1]
    local gfx = tables:GetSkillGfx(flight.SkillGfxIDs[1])
    local bolt, chest = templates[gfx.FilePath]:Instantiate(), target and target:FindChild("chest")
    local goal = chest and chest.position or groundAhead(caster, skill.MaxDisplace / 2)
    local arc, isNoseTilted = 0.22, true
    GameUtil.BulletUpdater(bolt, goal, pointOf(caster, gfx.Pos), boltSpeed / 30, arc, 0, 0, caster.forward, 0, chest,
        isNoseTilted, function()
            explode(flight.HitGfxID, caster, bolt.position, 0.8, 40)
            for _, part in ipairs({ "head", "stars" }) do bolt:FindChild(part):GetComponent("ParticleSystem"):Stop() end
            visit.After(0.5, function() bolt:Destroy() end)   -- when its trail has run out
        end)
end

local function shake(caster)
    local jolts = NormalCameraEffectData.NormalCameraEffectData()
    jolts.shake_length, jolts.frequency, jolts.amplitude = 12, 22, V(0.07, 0.12, 0)
    jolts.use_decay, jolts.decay_at = true, 3
    local rig = GameUtil.GetMainCamera()
    rig:StartCameraShake(0, caster, jolts, 0)
    local stay, there, back, ahead = 0.02, 0.05, 0.15, 0.9   -- three times in seconds, and units
    rig.cameraPush:PlayCameraPush(stay, there, back, 0.5, 2, ahead)
end

-- The beam is yellow when short and red when long.
function forces.beam(skill, caster, target)
    local perform, gfx = skill.PerformList[#skill.PerformList], tables:GetSkillGfx(beamGfx)
    local object, spot = templates[gfx.FilePath]:Instantiate(), GameObject.New("beam's end")
    spot.position = target and target.position or groundAhead(caster, skill.MaxDisplace / 2)
    GameUtil.SetBeamFxData(object, caster, spot, gfx.RefBone, "", gfx.Pos, V(0, target and 1.1 or 0, 0), function()
        explode(perform.HitGfxID, caster, spot.position, 2.5, 60)
        shake(caster)
        object:Destroy()
        spot:Destroy()
    end)
    local beam = object:GetComponent("SkillBeamFx")
    beam:AddNormalStateLimitItem(0, 4, Color.Color(1, 0.75, 0.15, 1))
    beam:AddNormalStateLimitItem(4, 99, Color.Color(1, 0.35, 0.1, 1))
    visit.After(perform.TTL, function() beam:Stop() end)
end

-- Turns the host to the nearest dummy within reach, and returns its object.
local function aim(host, reach)
    local target = dummies.Nearest(host.object.position, reach)
    if target then host:Turn(target.position - host.object.position) end
    return target
end

function skills.Attack()
    local host, reach, secondsToHit = walker.host, 2, 0.38
    aim(host, reach + 0.4)
    host.figure:Play("attack")
    GameUtil.AddTimer(host.object, secondsToHit, true, function()
        dummies.Strike(host.object, host.object.position, dummies.Fan(reach, 90), 15)
    end)
end

-- Begins the skill n, 1 to 3. Returns false while another is being cast, or there is no host yet.
function skills.Cast(n)
    local host = walker.host
    local skill = host and next(templates) and #steps == 0 and tables:GetSkill(n)
    if not skill then return false end

    local target = aim(host, skill.MaxDisplace)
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
    for _, force in ipairs(skill.ForceParams) do
        at(lastStart, function() forces[force](skill, host.object, target) end)
    end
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
