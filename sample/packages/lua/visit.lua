-- A visit of the world lasts until its scene is loaded anew. Timers and loads belong to the client and would go on:
-- those that are begun through here end with the visit.
local visit = {}

local timers = {}   -- a set of ids
local isOver = false

function visit.After(seconds, action)
    local id
    id = GameUtil.AddGlobalTimer(seconds, true, function()
        timers[id] = nil
        action()
    end)
    timers[id] = true
end

function visit.Every(seconds, action)
    timers[GameUtil.AddGlobalTimer(seconds, false, action)] = true
end

-- The callback, but it does nothing once the visit is over.
function visit.Bound(callback)
    return function(...)
        if not isOver then return callback(...) end
    end
end

function visit.End()
    isOver = true
    for id in pairs(timers) do GameUtil.RemoveGlobalTimer(id) end
end

return visit
