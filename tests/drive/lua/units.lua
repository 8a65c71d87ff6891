-- Entities for driver scripts, and checks of where they are. Frames last 1/8 s, which floats add up exactly.
local units = { dt = 0.125 }
driver.step(units.dt)

units.Type = { Move = 0, HPMove = 1, Turn = 2, Charge = 4, HPArcMove = 6, FlyMove = 8, ShadowMove = 9, Climb = 10,
               ForceMove = 11 }

function units.v(x, y, z) return { x = x, y = y, z = z } end

-- What the host has reported, each as {x, y, z, yaw}.
units.posts = {}
function SendPlayerMove(...) units.posts[#units.posts + 1] = { ... } end

-- Returns the object, its entity table and its component.
function units.new(x, y, z, isHost)
    local object, entity = GameObject.New("unit"), {}
    object.position = units.v(x, y, z)
    return object, entity, GameUtil.AddECObjectComponent(entity, object, isHost)
end

-- The 8 bytes of an id below 65536.
function units.id(number) return string.char(number % 256, math.floor(number / 256), 0, 0, 0, 0, 0, 0) end

function units.collider(object, number, radius, camp)
    local collider = object:AddComponent("CustomColliderComponent")
    collider.radius, collider.colliderRadius = radius, radius
    GameUtil.SetECObjectCampMask(object, camp or 1)
    CustomColliderComponent.AddNPC(units.id(number), collider)
    return collider
end

-- Checks a number; `near` checks a vector.
function units.close(found, expected, tolerance)
    if not (math.abs(found - expected) <= (tolerance or 1e-3)) then
        error(("%g expected, found %g"):format(expected, found), 2)
    end
end

local function check(p, x, y, z, tolerance)
    tolerance = tolerance or 1e-3
    if not (math.abs(p.x - x) <= tolerance and math.abs(p.y - y) <= tolerance and math.abs(p.z - z) <= tolerance) then
        error(("(%g, %g, %g) expected, found (%g, %g, %g)"):format(x, y, z, p.x, p.y, p.z), 3)
    end
end
function units.near(vector, ...) check(vector, ...) end
function units.at(object, ...) check(object.position, ...) end
function units.faces(object, yaw) check(object.forward, math.sin(math.rad(yaw)), 0, math.cos(math.rad(yaw))) end

-- `note(word)` makes a callback that notes the word and its arguments; `heard(text)` checks and forgets the notes.
local notes = {}
function units.note(word)
    return function(...)
        local parts = { word }
        for i = 1, select("#", ...) do parts[#parts + 1] = tostring((select(i, ...))) end
        notes[#notes + 1] = table.concat(parts, ":")
    end
end
function units.heard(expected)
    local text = table.concat(notes, " ")
    notes = {}
    if text ~= expected then error(('"%s" expected, heard "%s"'):format(expected, text), 2) end
end

function units.raises(text, f, ...)
    local ok, message = pcall(f, ...)
    if ok or not message:find(text, 1, true) then error(('"%s" expected, found %s'):format(text, tostring(message)), 2) end
end

-- Checks that no error was logged since the last call; or that the first one holds this text.
function units.logged(text)
    for _, line in ipairs(driver.log()) do
        if line.kind == "Error" or line.kind == "Exception" then
            if text and line.text:find(text, 1, true) then return end
            error("logged: " .. line.text, 2)
        end
    end
    if text then error("not logged: " .. text, 2) end
end

return units
