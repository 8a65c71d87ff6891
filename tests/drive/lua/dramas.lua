-- Builds dramas for driver scripts, and notes what the client says of them: see `units.heard`.
local u = require("units")
local dramas = { data = {}, on = {} }

function dramas.object(name, parent)
    local object = GameObject.New(name)
    if parent then object.transform:SetParent(parent.transform, false) end
    return object
end

function dramas.new(name) return dramas.object(name):AddComponent("CGLuaDrama") end

-- An event on a new object below a component's or an object.
function dramas.event(parent, name, kind, fields)
    local event = dramas.object(name, parent):AddComponent(kind or "CGLuaEventCustomer")
    for key, value in pairs(fields or {}) do event[key] = value end
    return event
end

function dramas.load(name) return assert(GameUtil.SyncLoad("models/" .. name .. ".z3kext"), name) end

dramas.near = u.close

function Drama_Init(drama, identity) u.note("init")(identity, drama.name) end
function Drama_Finish(identity, drama) u.note("finish")(identity, drama.name) end
-- `dramas.on[name]` is called at the start of the event on the object of that name.
function DramaEvent_Start(data, kind, identity, event)
    dramas.data[kind] = data
    u.note("start")(event.name)
    if dramas.on[event.name] then dramas.on[event.name](event, identity) end
end
function DramaEvent_Update(_, _, _, event) u.note("update")(event.name) end
function DramaEvent_Release(_, _, _, event) u.note("release")(event.name) end

return dramas
