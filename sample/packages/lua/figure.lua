-- The adventurer that sample/figure makes: a skinned model, 1.8 high, with its feet at its origin, facing +z.
--
--     local hero = Figure.New("hero", "red")
--     hero:Move(1.3)        -- walks on the spot; whoever owns it moves hero.object
--     hero:Play("attack")   -- once, then it walks on
local assets = require("assets")

local Figure = { coats = { "red", "yellow", "blue", "green", "violet", "white" } }
Figure.__index = Figure

local folder = "models/adventurer/"
local modelPath = folder .. "adventurer.prefab"
local model
local looks = {}   -- by coat: its material

local paces = { idle = 0, walk = 1.3, run = 4 }   -- the loops, and at how many units a second their feet don't slide
local fadeTime = 0.15                             -- seconds

-- Figures can be made once this has called back.
function Figure.Load(callback)
    local paths = { modelPath }
    for _, coat in ipairs(Figure.coats) do table.insert(paths, folder .. coat .. ".mat") end
    assets.Load(paths, function(loaded, ...)
        model = loaded
        local materials = { ... }
        for i, coat in ipairs(Figure.coats) do looks[coat] = materials[i] end
        callback()
    end)
end

local function fadeTo(self, action)
    self.actions:PlayAnimationWithBlend(action, fadeTime / self.actions:GetAnimationTimeLength(action), 0)
end

function Figure.New(name, coat)
    local object = assets.Spawn(modelPath, model)
    object.name = name
    local body = object:FindChild("body"):GetComponent("SkinnedMeshRenderer")
    body.sharedMaterials = { looks[coat] }
    local self = setmetatable({ object = object, actions = object:GetComponent("ActionComponent"), loop = "idle" }, Figure)
    object:GetComponent("AnimEvent"):SetMsgTable(Figure, self)
    self.actions:PlayAnimation("idle")
    return self
end

-- The next new figure takes over its object.
function Figure:Leave()
    self.object:GetComponent("HeadLookController").enabled = false
    assets.Park(modelPath, self.object, model)
end

-- "idle", "walk" and "run" loop. "jump", "attack", "cast" and "wave" play once, and then the loop goes on.
function Figure:Play(action)
    if not paces[action] then
        self.isBusy = true
        fadeTo(self, action)
    elseif action ~= self.loop then
        self.loop = action
        if not self.isBusy then fadeTo(self, action) end
    end
end

-- Stands, walks or runs as suits a speed, in units a second.
function Figure:Move(speed)
    self:Play(speed < 0.1 and "idle" or speed < 2.5 and "walk" or "run")
    if not self.isBusy and self.loop ~= "idle" then self.actions:SetSpeed(speed / paces[self.loop]) end
end

-- Its head follows a scene object; nil lets it look ahead again.
function Figure:LookAt(object)
    local look = self.object:GetComponent("HeadLookController")
    if object then look.target, look.enabled = object.transform, true end
    look.aimStatus = object ~= nil
end

-- The clips tell "hit" (attack), "spell" (cast) and "done"; the owner may listen with `figure.onEvent = function(text)`.
-- A foot that comes down calls `figure.onStep(object)` instead.
function Figure:Event_Common(text)
    if text == "step" then return self.onStep and self.onStep(self.object) end
    if text == "done" then
        self.isBusy = false
        fadeTo(self, self.loop)
    end
    if self.onEvent then self.onEvent(text) end
end

return Figure
