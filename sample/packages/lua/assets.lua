-- What the sample shows comes out of its packages, while the frames go on. Paths are those of the packed assets without
-- their ending: "maps/valley/map.prefab" was made of map.prefab.json there, "maps/valley/land.png" of that picture.
local visit = require("visit")

local assets = {}

-- Calls back with the asset, or, for a list of paths, with all of them in that order: inside this call when they are
-- loaded already. Never when one of them fails; the log then tells why.
function assets.Load(paths, callback)
    if type(paths) == "string" then paths = { paths } end
    local loaded, missing = {}, #paths
    for i, path in ipairs(paths) do
        GameUtil.AsyncLoad(path .. ".z3kext", visit.Bound(function(asset)
            if not asset then return end
            loaded[i], missing = asset, missing - 1
            if missing == 0 then callback(unpack(loaded)) end
        end))
    end
end

-- A scene object of the template: one that was parked under this path, else a new copy.
function assets.Spawn(path, template)
    local parked = GameUtil.FindResCache(path)
    if not parked then return template:Instantiate() end
    parked.parent = nil
    return parked
end

-- Hides the object until Spawn wants one again. Nobody doing so for some seconds, it is destroyed.
function assets.Park(path, object, template)
    GameUtil.AddResCache(path, object, template)
end

GameUtil.SetLoadTimeLimit(0.004)
visit.Every(1, function() GameUtil.UpdateResCache(0) end)

return assets
