-- The game: a small world, and somebody who walks round it.
local Figure = require("figure")
local players = require("players")

local shapes = {
    { Primitive.Cube, "stone", _Vector3Ctor_(-2.6, 0.6, 1.6), 1.2 },
    { Primitive.Cube, "clay", _Vector3Ctor_(-1.7, 0.3, 0.4), 0.6 },
    { Primitive.Sphere, "glaze", _Vector3Ctor_(2.3, 0.7, 1.9), 1.4 },
    { Primitive.Cylinder, "stone", _Vector3Ctor_(0.4, 1.3, 3.6), 1.3 },
    { Primitive.Capsule, "clay", _Vector3Ctor_(3.4, 0.8, 0.2), 0.8 },
}

local walker

function StartGame()
    GameUtil.UploadLogFile("sample")   -- the account's name, in a game with a login
    Scene.Load("world")
    local ground = GameObject.CreatePrimitive(Primitive.Plane)
    ground.localScale = _Vector3Ctor_(6, 1, 6)
    ground:GetComponent("MeshRenderer").sharedMaterial = Resources.Load("materials/grass")
    for _, shape in ipairs(shapes) do
        local object = GameObject.CreatePrimitive(shape[1])
        object.position = shape[3]
        object.localScale = _Vector3Ctor_(1, 1, 1) * shape[4]
        object:GetComponent("MeshRenderer").sharedMaterial = Resources.Load("materials/" .. shape[2])
    end
    walker = Figure.New("walker", "coat")
    walker.object.position = _Vector3Ctor_(-0.9, 0, -1.2)
    walker.object.eulerAngles = _Vector3Ctor_(0, 75, 0)
    if settings.serverIP ~= "" then players.Join(walker, settings) end
end

function TickGame(dt)
    walker:Walk(1.3 * dt, 50 * dt)
    players.Tick(dt)
end

function LateTickGame(dt)
end

function OnApplicationPause(paused)
end
