-- A person of simple shapes, as tall as one, who walks wherever it is told.
local Figure = {}
Figure.__index = Figure

local function add(parent, shape, name, material, position, scale)
    local part = GameObject.CreatePrimitive(shape)
    part.name = name
    part.parent = parent
    part.localPosition = position
    part.localScale = scale
    part:GetComponent("MeshRenderer").sharedMaterial = Resources.Load("materials/" .. material)
    return part
end

-- A limb turns about its upper end: the shape hangs below an object that stands there.
local function addLimb(parent, name, material, position, length, thickness)
    local joint = GameObject.New(name)
    joint.parent = parent
    joint.localPosition = position
    add(joint, Primitive.Capsule, name .. " shape", material, _Vector3Ctor_(0, -length / 2, 0),
        _Vector3Ctor_(thickness, length / 2, thickness))
    return joint
end

function Figure.New(name, coat)
    local root = GameObject.New(name)
    local self = setmetatable({ object = root, stride = 0 }, Figure)
    add(root, Primitive.Capsule, "body", coat, _Vector3Ctor_(0, 1.1, 0), _Vector3Ctor_(0.46, 0.36, 0.3))
    add(root, Primitive.Sphere, "head", "skin", _Vector3Ctor_(0, 1.62, 0), _Vector3Ctor_(0.26, 0.3, 0.28))
    self.legs = {
        addLimb(root, "left leg", "trousers", _Vector3Ctor_(-0.11, 0.86, 0), 0.86, 0.17),
        addLimb(root, "right leg", "trousers", _Vector3Ctor_(0.11, 0.86, 0), 0.86, 0.17),
    }
    self.arms = {
        addLimb(root, "left arm", coat, _Vector3Ctor_(-0.29, 1.38, 0), 0.66, 0.12),
        addLimb(root, "right arm", coat, _Vector3Ctor_(0.29, 1.38, 0), 0.66, 0.12),
    }
    return self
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
