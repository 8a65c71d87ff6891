-- A guard drills on the hillside: a sweep and a thrust, of which the ground warns, and his hawk, which goes for the host
-- when that is near, and else for a dummy.
local Character = require("character")
local assets = require("assets")
local dummies = require("shown.dummies")
local health = require("shown.health")
local walker = require("shown.walker")
local warnings = require("shown.warnings")

local guard = {}

local V = _Vector3Ctor_
local post, facing = V(-13.2, 0, 6.6), V(0.6, 0, -0.8)
local windUp, secondsToHit = 1.5, 0.38   -- seconds from the warning to the blow, and from the start of its clip
local hawkReach = 8
local hawk

local function after(seconds, action) GameUtil.AddTimer(guard.character.object, seconds, true, action) end

local function strike(range)
    local object = guard.character.object
    after(windUp - secondsToHit, function() guard.character.figure:Play("attack") end)
    after(windUp, function()
        local host = walker.host and walker.host.object
        if host and dummies.IsInRange(host, object.position, object.forward, range) then
            dummies.Hit(host, object.position, 20)
        end
    end)
end

local function sweep()
    local reach, opening = 4, 100
    warnings.Fan(guard.character.object, reach, opening, windUp)
    strike(dummies.Fan(reach, opening))
end

local function thrust()
    local width, length = 1.6, 5
    warnings.Box(guard.character.object, width, length, windUp)
    strike(dummies.Box(width, length))
end

local function throwHawk()
    local object, host = guard.character.object, walker.host and walker.host.object
    local isHostNear = host and GameUtil.DistanceH(host.position, object.position) <= hawkReach
    local target = isHostNear and host or dummies.Nearest(object.position, hawkReach)
    if not target then return end
    guard.character.figure:Play("cast")
    hawk:SetActive(true)
    -- The owner is a child of the entity's object. The hawk doesn't fly back, so those curves have no names.
    GameUtil.SetCurveBulletData(hawk, object:FindChild("frame"), target, "perch", "rise_forward", "rise_side", "rise_up",
        "fly_forward", "fly_side", "", "dive_forward", "dive_side", "dive_up", "", "", "", function()
            hawk:SetActive(false)
            if isHostNear or dummies.Nearest(target.position, 0) then dummies.Hit(target, object.position, 25) end
        end)
end

local drill = { sweep, thrust, throwHawk }
local function act(step)
    drill[step]()
    after(3.5, function() act(step % #drill + 1) end)
end

local function enter(template)
    post.y = GameUtil.GetNavMeshHeight(post)
    local character = Character.New("guard", "white", post)
    character.object.forward = facing
    function character.RequestReplayStandOrRunAnimation() end   -- his figure goes back to its loop by itself
    guard.character = character
    health.Add(character.object, { full = 300, bars = 3, shield = 30, size = 1.1, height = 2.2 })

    local perch = GameObject.New("perch").transform
    perch:SetParent(character.object:FindChild("chest").transform, false)
    perch.localPosition = V(-0.29, 0.42, 0)
    template:InstantiateWithParent(perch).name = "@curveBullet"
    hawk = template:Instantiate()
    hawk:SetActive(false)
    after(1, function() act(1) end)
end

function guard.Start()
    Character.Load(function() assets.Load("models/puppets/hawk.prefab", enter) end)
end

return guard
