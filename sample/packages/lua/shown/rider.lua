-- A wanderer who trots round the meadow. He faces as his entity does; the horse never turns, but plays the variant of its
-- trot that heads the right way, and its clips raise the dust. A ridden horse keeps its height: on hills, give
-- its position the entity's y in every frame.
local Figure = require("figure")
local assets = require("assets")
local shadows = require("shown.shadows")

local rider = {}

local V = _Vector3Ctor_
local centre, radiusX, radiusZ = V(1, 0, 6.6), 3, 4.2
local secondsARound = 9
local trot = "ride@run02"
local entity, body
local angle = 2

local function pointAt(radians) return centre + V(radiusX * math.cos(radians), 0, radiusZ * math.sin(radians)) end

local function enter(horseTemplate)
    entity = GameObject.New("rider")
    local figure = Figure.New("horseman", "green")
    figure.object.transform:SetParent(entity.transform, false)
    figure.actions:PlayAnimation(trot)

    body = figure.object:AddComponent("ULBodySepComponent")
    local horse = horseTemplate:InstantiateWithParent(figure.object.transform)
    body.footList = { horse }
    body.dirAnimationList, body.bodyFollowToBPName = { trot }, "seat"
    body:Build(0)
    shadows.Add(entity)
    shadows.Add(horse.parent.gameObject)   -- Build has moved it to a root of its own
end

function rider.Start()
    Figure.Load(function() assets.Load("models/puppets/horse.prefab", enter) end)
end

function rider.Tick(dt)
    if not entity then return end
    angle = angle + dt * 2 * math.pi / secondsARound
    entity.position, entity.forward = pointAt(angle), pointAt(angle + 0.01) - pointAt(angle)
    body:ApplyAnimationDir(entity.eulerAngles.y)
    body:PlayAnimation(trot, 0)
    -- A ride lasts 999 seconds from its last start.
    if angle >= 2 then
        angle = angle - 2 * math.pi
        body:SwitchBodyFollowBPState(true)
    end
end

return rider
