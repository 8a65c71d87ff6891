-- A balloon that shows the version: in version 2 it is pink, and sways in the wind.
local assets = require("assets")
local wind = require("wind")

local balloon = {}
local object
local time = 0

function balloon.Start()
    assets.Load("models/materials/balloon.mat", function(material)
        object = GameObject.CreatePrimitive(Primitive.Sphere)
        object.name = "balloon"
        object:GetComponent("MeshRenderer").sharedMaterial = material
        balloon.Tick(0)
    end)
end

function balloon.Tick(dt)
    time = time + dt
    if object then object.position = _Vector3Ctor_(-3.2 + wind(time), 3.1, 3) end
end

return balloon
