-- Straw dummies to try skills on. Sparks fly where one is hit; a beaten one slides away, and stands up at its place again.
local assets = require("assets")
local health = require("shown.health")
local plates = require("shown.plates")
local shadows = require("shown.shadows")
local sounds = require("shown.sounds")
local visit = require("visit")

local dummies = { all = {} }   -- their objects

local V = _Vector3Ctor_
local places = { { -3.3, -1.6 }, { -5.6, 0 }, { -3.9, -3.6 }, { -9, 3.4 } }   -- x and z; the last is the guard's
local radius = 0.35
local slideLength = 2.5
local downTime = 4   -- seconds
local sparks = "arts/effects/sparks.prefab.z3kext"

-- Ranges, in the order of GameUtil.PointInRange's arguments. A fan's opening is in degrees.
function dummies.Box(width, length) return { width, length, 1 } end
function dummies.Circle(reach) return { reach, 0, 2 } end
function dummies.Fan(reach, opening) return { reach, opening, 3 } end

function dummies.IsInRange(object, origin, direction, range)
    return GameUtil.PointInRange(origin, direction, object.position, 0, 0, 0, range[1], range[2], range[3], radius)
end

local function stands(dummy) return health.Of(dummy) ~= nil end

local function standUp(dummy, place)
    dummy:GetComponent("DieFlyEffect"):Stop()
    dummy.position, dummy.eulerAngles = place, V(0, 140, 0)
    dummy:GetComponent("Animation"):Play("rise", PlayMode.StopAll)
    health.Add(dummy, { height = 2.1 })
end

local function knockDown(dummy, from)
    local place = dummy.position
    local away = V(place.x - from.x, 0, place.z - from.z)
    local path = RecastMove.findPath(place, place + away * (slideLength / math.max(away:Length(), 0.01)))
    health.Remove(dummy)
    plates.ShowGain("+120 EXP")
    dummy.forward = away * -1
    GameUtil.AddDieFlyEffect(dummy, path[2] or place, "fall")   -- up to the first wall
    visit.After(downTime, function() standUp(dummy, place) end)
end

-- A figure's coat lights up for a moment; a dummy, which has no skin, swells with light.
local function flash(object)
    if not object:GetComponent("Animator") then return ECTweenBeHurtEffect.Begin(object, 0.15, 1, 2.5) end
    TweenShaderEffect.Begin(object, 1, 0, 0.15, 2.5, Color.Color(1, 1, 1, 1), 1, Color.Color(1, 0.9, 0.7, 1))
end

local function jolt(model)
    local seconds, swelling, reach, turns = 0.3, 0.12, 0.09, 3
    GameUtil.PlayRoleShake(model, seconds, swelling, reach, turns)
end

-- Sparks, a flash, a jolt, a thump and a number on anything with an HP bar. The sparks fly back towards the blow.
function dummies.Hit(object, from, damage)
    local point = GameUtil.CalcBeHitBoxSurroundWorldPos(object, from, V(0.7, 2.2, 0.7), 20, 30, 25)
    local emitter = BehitFxEmitor.Instance
    emitter:Emit(sparks, point, emitter:GetWorldRotByBaseGoAndOffset(object, point, 1, V()), V(0.5, 0.5, 0.5), 1.3)
    health.Hit(object, damage, damage >= 60)
    flash(object)
    sounds.PlayAt(object, "hit")
    if not object:GetComponent("DieFlyEffect") then return jolt(object:FindChild("frame")) end
    if health.Of(object) == 0 then return knockDown(object, from) end
    object:GetComponent("Animation"):Play("wobble")
    jolt(object:FindChild("body"))
end

-- Hits all dummies and figures but the players in a range that lies at `origin` and faces as the attacker does.
function dummies.Strike(attacker, origin, range, damage)
    for _, object in ipairs(health.Others()) do
        if dummies.IsInRange(object, origin, attacker.forward, range) then
            dummies.Hit(object, attacker.position, damage)
        end
    end
end

-- Of those that stand; nil when none is within reach.
function dummies.Nearest(position, reach)
    local nearest
    for _, dummy in ipairs(dummies.all) do
        local distance = GameUtil.DistanceH(position, dummy.position)
        if distance <= reach and stands(dummy) then nearest, reach = dummy, distance end
    end
    return nearest
end

function dummies.Start()
    assets.Load("models/puppets/dummy.prefab", function(template)
        for i, place in ipairs(places) do
            local dummy, position = template:Instantiate(), V(place[1], 0, place[2])
            position.y = GameUtil.GetNavMeshHeight(position)
            dummy.name, dummies.all[i] = "dummy " .. i, dummy
            shadows.Add(dummy)
            standUp(dummy, position)
        end
    end)
end

return dummies
