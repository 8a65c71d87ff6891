-- Random calls with odd values: whatever they do or raise, the frames go on and every transform holds numbers.
--
--     hostile.run(300, { beam, unit }, { { beam:GetComponent("SkillBeamFx"), "SetStOffset v", "SetEnd o", "Play" } })
--
-- An entry of the last list is a receiver (a function that returns one; GameUtil is called without itself) and its calls.
-- A call is a name, or "name=" for a field, and a letter for each argument.
local hostile = {}
local fuzz = require("fuzz")
require("units")

local odd = { 0, -1, 0 / 0, math.huge, -math.huge, 3e38, -3e38, 1e30, 1e19, 1e-30, 360, 65001 }
local function number() return fuzz.random(4) == 1 and fuzz.pick(odd) or fuzz.random(24) / 4 end
local function vector() return { x = number(), y = number(), z = number() } end

local function check(transform, calls)
    local p, f, s = transform.localPosition, transform.localEulerAngles, transform.localScale
    for _, value in ipairs({ p.x, p.y, p.z, f.x, f.y, f.z, s.x, s.y, s.z }) do
        if value - value ~= 0 then error(transform.name .. " holds no number after " .. table.concat(calls, ", ")) end
    end
    for i = 0, transform.childCount - 1 do check(transform:GetChild(i), calls) end
end

-- `letters` adds makers of arguments.
function hostile.run(rounds, objects, receivers, letters)
    local makers, calls, call = letters or {}, {}, nil
    makers.n, makers.v = number, vector
    function makers.i() return fuzz.random(5) - 1 end
    function makers.b() return fuzz.random(2) == 1 end
    function makers.c() return Color.Color(number(), number(), number(), number()) end
    function makers.l() return { vector(), vector() } end
    function makers.o() return fuzz.pick(objects) end
    function makers.t() return fuzz.pick(objects).transform end
    function makers.f() return function() call() end end

    local depth, succeeded = 0, {}
    function call()
        local entry = fuzz.pick(receivers)
        local receiver, text = type(entry[1]) == "function" and entry[1]() or entry[1], entry[1 + fuzz.random(#entry - 1)]
        local name, isField, signature = text:match("^([%w_]+)(=?) ?(%a*)$")
        local arguments = {}
        for letter in signature:gmatch(".") do arguments[#arguments + 1] = makers[letter]() end
        if depth > 3 or type(receiver) == "function" then return end
        depth, calls[#calls + 1] = depth + 1, name
        succeeded[text] = pcall(function()
            if isField ~= "" then receiver[name] = arguments[1]
            elseif rawequal(receiver, GameUtil) then receiver[name](unpack(arguments))
            else receiver[name](receiver, unpack(arguments)) end
        end) or succeeded[text] or false
        depth = depth - 1
    end

    for _ = 1, fuzz.rounds(rounds) do
        for _ = 1, 4 do call() end
        driver.wait()
        for _, object in ipairs(objects) do
            check(object.transform, calls)
            if fuzz.random(4) == 1 then   -- back from far away
                object.position, object.localScale = { x = fuzz.random(9), y = 0, z = 0 }, { x = 1, y = 1, z = 1 }
            end
        end
        calls = {}
    end
    for text, didSucceed in pairs(succeeded) do assert(didSucceed, text .. " raised every time") end
end

return hostile
