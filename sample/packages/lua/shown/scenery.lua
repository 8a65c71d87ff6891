-- A lawn with a few simple shapes on it.
local scenery = {}

local shapes = {
    { Primitive.Cube, "stone", _Vector3Ctor_(-2.6, 0.6, 1.6), 1.2 },
    { Primitive.Cube, "clay", _Vector3Ctor_(-1.7, 0.3, 0.4), 0.6 },
    { Primitive.Sphere, "glaze", _Vector3Ctor_(2.3, 0.7, 1.9), 1.4 },
    { Primitive.Cylinder, "stone", _Vector3Ctor_(0.4, 1.3, 3.6), 1.3 },
    { Primitive.Capsule, "clay", _Vector3Ctor_(3.4, 0.8, 0.2), 0.8 },
}

function scenery.Start()
    local ground = GameObject.CreatePrimitive(Primitive.Plane)
    ground.localScale = _Vector3Ctor_(6, 1, 6)
    ground:GetComponent("MeshRenderer").sharedMaterial = Resources.Load("materials/grass")
    for _, shape in ipairs(shapes) do
        local object = GameObject.CreatePrimitive(shape[1])
        object.position = shape[3]
        object.localScale = _Vector3Ctor_(1, 1, 1) * shape[4]
        object:GetComponent("MeshRenderer").sharedMaterial = Resources.Load("materials/" .. shape[2])
    end
end

return scenery
