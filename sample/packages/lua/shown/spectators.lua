-- Spectators at the places that the map has for them round the square; every fourth carries a flag. They are figures of
-- a crowd, with the adventurer's clips baked into a texture: all of one coat are a single draw call.
local Figure = require("figure")
local assets = require("assets")

local spectators = {}

local folder = "models/spectators/"

local function enter(stands, templates)
    local spawner = Spawner.Init()
    local function spawn(template, place)
        local object = spawner:CreateInstance(template)
        object.transform:SetParent(place, false)
        return object:GetComponent("AnimationInstancing")
    end
    for i = 1, stands.childCount do
        local place, coat = stands:GetChild(i - 1), math.floor(i * i * 0.618) % #Figure.coats + 1
        local figure = spawn(templates[2 * coat - 1], place)
        figure:CrossFadeNormalizedTime(i % 2, 0, i * 0.618 % 1)   -- not in step
        if i % 4 == 0 then figure:Attach("weaponbone_r", spawn(templates[2 * coat], place)) end
    end
end

function spectators.Start()
    local stands, paths = Scene.Find("stands").transform, {}
    for _, coat in ipairs(Figure.coats) do
        table.insert(paths, folder .. coat .. ".prefab")
        table.insert(paths, folder .. coat .. "_flag.prefab")
    end
    assets.Load(paths, function(...) enter(stands, { ... }) end)
end

return spectators
