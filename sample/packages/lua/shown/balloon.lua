-- A balloon that shows the version: grey and still in version 1. sample/version2 replaces this file and its material.
local assets = require("assets")

local balloon = {}

function balloon.Start()
    assets.Load("models/materials/balloon.mat", function(material)
        local object = GameObject.CreatePrimitive(Primitive.Sphere)
        object.name = "balloon"
        object.position = _Vector3Ctor_(-3.2, 3.1, 3)
        object:GetComponent("MeshRenderer").sharedMaterial = material
    end)
end

return balloon
