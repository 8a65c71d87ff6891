-- For the components of test scenes: tables of cases, each of which has the scene to itself.
local trials = {}
local made = {}

function trials.keep(object, ...)
    made[#made + 1] = object
    return object, ...
end
function trials.object(name, x, y, z)
    local object = trials.keep(GameObject.New(name))
    object.position = { x = x or 0, y = y or 0, z = z or 0 }
    return object
end
function trials.asset(name) return assert(GameUtil.SyncLoad(name .. ".z3kext"), name) end

-- A component that has these fields from its creation on, and its object.
function trials.authored(class, fields, object)
    object = object or trials.object(class)
    object:SetActive(false)
    local component = assert(object:AddComponent(class), class)
    for name, value in pairs(fields or {}) do component[name] = value end
    object:SetActive(true)
    return component, object
end

-- A box collider: its middle, its size, and degrees about z.
function trials.block(x, y, z, width, height, depth, roll)
    local object = trials.object("block", x, y, z)
    object.eulerAngles = { x = 0, y = 0, z = roll or 0 }
    local collider = object:AddComponent("BoxCollider")
    collider.size = { x = width, y = height, z = depth }
    return collider, object
end
function trials.floor() return trials.block(0, -0.5, 0, 200, 1, 200) end

trials.near = require("units").close

-- The texts that were logged since the last call and match the pattern.
function trials.log(pattern)
    local texts = {}
    for _, line in ipairs(driver.log()) do
        if line.text:find(pattern or "") then texts[#texts + 1] = line.text end
    end
    return texts
end

-- Each case is {title, function}. An error that a case leaves in the log fails it.
function trials.run(cases)
    local failures = {}
    for _, case in ipairs(cases) do
        driver.log()
        local passed, message = pcall(function()
            case[2]()
            for _, line in ipairs(driver.log()) do
                assert(line.kind ~= "Error" and line.kind ~= "Exception", line.text)
            end
        end)
        if not passed then failures[#failures + 1] = case[1] .. ": " .. tostring(message) end
        for _, object in ipairs(made) do
            if not object.isnil then object:DestroyImmediate() end
        end
        made = {}
    end
    assert(#failures == 0, "\n" .. table.concat(failures, "\n"))
end

return trials
