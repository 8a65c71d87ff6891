-- Whatever scripts pass, a host function answers with results or with an error text: every function that the client
-- offers is called on objects of all classes, with arguments of all kinds.
--! timeout 900
local passedOver = {
    ReleaseAll = true,   -- starts the client anew
}

local fuzz = require("fuzz")
local random = fuzz.random

-- The classes and tables, in an order of their own.
local functions = {}
local function collect(tableName, members)
    local names = {}
    for name, member in pairs(members) do
        if type(name) == "string" and type(member) == "function" and not passedOver[name] then names[#names + 1] = name end
    end
    table.sort(names)
    for _, name in ipairs(names) do
        functions[#functions + 1] = { class = tableName, name = name, call = members[name] }
    end
end
local classes = {}
for name, members in pairs(_G) do
    local class = type(name) == "string" and type(members) == "table" and name:match("^mt(%u.*)")
    -- The start-up object's settings say where files are written; the recovery client's button quits.
    if class and class ~= "EntryPoint" and class ~= "RecoveryClient" then classes[#classes + 1] = class end
end
table.sort(classes)
for _, class in ipairs(classes) do collect(class, _G["mt" .. class]) end
collect("GameUtil", GameUtil)

-- Objects by class: whatever can be made, and what the calls answer.
local objects, byClass = {}, {}
local function keep(value)
    if type(value) ~= "userdata" then return end
    local class = (getmetatable(value) or {}).name
    if not class then return end
    byClass[class] = byClass[class] or {}
    local list = byClass[class]
    list[#list < 8 and #list + 1 or random(8)] = value
    objects[#objects < 200 and #objects + 1 or random(200)] = value
end
local function makeObjects()
    local object = GameObject.New("a")
    keep(object)
    for _, class in ipairs(classes) do
        local made, component = pcall(object.AddComponent, object, class)
        if made then keep(component) end
        local constructor = _G["mt" .. class][class]
        if constructor then keep((select(2, pcall(constructor)))) end
    end
    keep(GameObject.CreatePrimitive(Primitive.Cube))
    local gone = GameObject.New("gone")
    keep(gone)
    gone:SetActive(false)
    GameObject.New("destroyed"):DestroyImmediate()
end

local circle = {}
circle[1] = circle
local receiver = GameObject.New("receiver")
assert(not pcall(receiver.SendMessage, receiver, "Any", circle))
local function anObject() return objects[random(#objects)] end
local arguments = {
    function() return nil end, function() return random(2) == 1 end, function() return random(5) - 2 end,
    function() return ({ 0.5, -1e300, 1e300, 0 / 0, 1 / 0, 2 ^ 31, -2 ^ 63, 65536 })[random(8)] end,
    function() return ({ "", "a", "12", "a\0\255", ("x"):rep(300), "12345678", "a/b", "Camera" })[random(8)] end,
    function() return ({ {}, { x = 1, y = 2, z = 3 }, { 1, 2, 3 }, { {}, "a" }, circle, { anObject(), 1 } })[random(6)] end,
    function() return ({ function() error({}) end, function(...) keep((...)) end, print, io.stdout, newproxy(),
                         coroutine.create(function() end) })[random(6)] end,
    function() return random(2) == 1 and functions[random(#functions)].name or classes[random(#classes)] end,
    anObject, anObject, anObject,
}

makeObjects()
local calls = 0
for _ = 1, fuzz.rounds(3) do
    for _, f in ipairs(functions) do
        local own = byClass[f.class]
        local values, count = {}, random(7) - 1
        for i = 1, count do values[i] = arguments[random(#arguments)]() end
        if random(8) > 1 then values[1] = own and own[random(#own)] or anObject() end
        io.stderr:write(f.class, ".", f.name, "\n")   -- the last line tells which one crashed
        local results = { pcall(f.call, unpack(values, 1, count)) }
        calls = calls + 1
        if results[1] then
            for i = 2, #results do keep(results[i]) end
        else
            assert(type(results[2]) == "string", f.class .. "." .. f.name)
        end
        if calls % 500 == 0 then
            driver.pixel(1, 1)
            driver.wait()
            makeObjects()
        end
    end
end
