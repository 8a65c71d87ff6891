-- Twenty people who stroll from place to place along the paths of the navigation mesh, and rest a while at each.
local Character = require("character")
local Figure = require("figure")

local wanderers = {}

local count = 20
local places = {
    { 3, 0, 1 }, { -6, 0, 3 }, { 2.5, 0, 12 }, { 9, 0, -1 }, { 0, 5, 17 }, { 6, 5, 17 }, { -17, 5, 16 }, { 2.5, 0, 24 },
    { -9, 0, -6 }, { 20, 0, 3 }, { 10, 0, 7 }, { -1, 0, -10 }, { -1, 0, 7 },
}

-- From 0 to 1, the same row in every run.
local seed = 7
local function random()
    seed = seed * 16807 % 2147483647
    return seed / 2147483647
end

local function near(place)
    local point = _Vector3Ctor_(place[1] + 4 * random() - 2, place[2], place[3] + 3 * random() - 1.5)
    point.y = GameUtil.GetNavMeshHeight(point)
    return GameUtil.TestIsValidPoint(point.x, point.y, point.z) and point or _Vector3Ctor_(unpack(place))
end

local function wander(character)
    character:GoTo(near(places[math.ceil(random() * #places)]), 1.1 + 0.5 * random(), function()
        GameUtil.AddTimer(character.object, 1 + 4 * random(), true, function() wander(character) end)
    end)
end

local function enter()
    local coats = {}   -- red and yellow are the players'
    for _, coat in ipairs(Figure.coats) do
        if coat ~= "red" and coat ~= "yellow" then coats[#coats + 1] = coat end
    end
    for i = 1, count do
        wander(Character.New("wanderer " .. i, coats[i % #coats + 1], near(places[i % #places + 1])))
    end
end

function wanderers.Start()
    Character.Load(enter)
end

return wanderers
