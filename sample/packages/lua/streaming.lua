-- Loads the objects of a map's dynamic-load list that the quadtree names, and destroys those that it has given up.
local assets = require("assets")

local streaming = {}

local swapIn, swapOut = 72, 80   -- units around the player
local entries
local objects = {}   -- by the entry's number; false while its template loads

local function place(number, template)
    local entry, object = entries[number], template:Instantiate()
    object.parent = streaming.root
    object.position, object.rotation, object.localScale = entry.position, entry.rotation, entry.scale
    objects[number] = object
end

local function load(number)
    objects[number] = false
    assets.Load(entries[number].path, function(template)
        if objects[number] == false then place(number, template) end
    end)
end

-- The quadtree names nothing for its first seconds, so what is around the start is loaded at once.
function streaming.Start(map, start)
    streaming.root = GameObject.New("streamed")
    entries = map:GetComponent("MapDynLoadSavingData").dynamicLoadDatas
    assert(SceneQuadtree.Init(map, start, swapIn, swapOut))
    for number, entry in ipairs(entries) do
        if GameUtil.DistanceH(entry.boundCenter, start) < swapIn then
            place(number, GameUtil.SyncLoad(entry.path .. ".z3kext"))
        end
    end
end

function streaming.Follow(position)
    SceneQuadtree.Update(position)
    for _, number in ipairs(SceneQuadtree.GetSwapInQueueObjs()) do
        if objects[number] == nil then load(number) end
    end
    -- This one last: it clears both queues.
    for _, gone in ipairs(SceneQuadtree.GetSwapOutQueueObjs()) do
        if objects[gone.gridIndex] then objects[gone.gridIndex]:Destroy() end
        objects[gone.gridIndex] = nil
    end
end

return streaming
