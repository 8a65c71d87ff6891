-- A person of simple shapes, as tall as one, who walks wherever it is told.
local assets = require("assets")

local Figure = {}
Figure.__index = Figure

local modelPath = "models/figure.prefab"
local model, coats

-- Figures can be made once this has called back.
function Figure.Load(callback)
    assets.Load({ modelPath, "models/materials/coat.mat", "models/materials/jacket.mat" }, function(loaded, coat, jacket)
        model, coats = loaded, { coat = coat, jacket = jacket }
        callback()
    end)
end

function Figure.New(name, coat)
    local root = assets.Spawn(modelPath, model)
    root.name = name
    for _, part in ipairs({ "body", "left arm/shape", "right arm/shape" }) do
        root:FindChild(part):GetComponent("MeshRenderer").sharedMaterial = coats[coat]
    end
    -- A limb turns about its upper end: its shape hangs below an object that stands there.
    local legs = { root:FindChild("left leg"), root:FindChild("right leg") }
    local arms = { root:FindChild("left arm"), root:FindChild("right arm") }
    return setmetatable({ object = root, stride = 0, legs = legs, arms = arms }, Figure)
end

-- The next new figure takes over its object.
function Figure:Leave()
    assets.Park(modelPath, self.object, model)
end

-- One frame's walk: forward by `distance`, turned by `degrees`.
function Figure:Walk(distance, degrees)
    local object = self.object
    object.eulerAngles = object.eulerAngles + _Vector3Ctor_(0, degrees, 0)
    self:Step(object.position + object.forward * distance)
end

-- One frame's walk to a place near by.
function Figure:Step(position)
    self.stride = self.stride + (position - self.object.position):Length()
    self.object.position = position
    local swing = 32 * math.sin(self.stride * 4.4)
    for i, side in ipairs({ 1, -1 }) do
        self.legs[i].localEulerAngles = _Vector3Ctor_(swing * side, 0, 0)
        self.arms[i].localEulerAngles = _Vector3Ctor_(-swing * side, 0, 0)
    end
end

return Figure
