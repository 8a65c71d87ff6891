-- Data that the server describes by itself, read after the definitions that scripts register.
local frames = require("frames")
local stream = frames.stream

local one = "\1\0\0\0\0\0\0\0"   -- scripts get 64-bit numbers as texts

-- A value as text, to compare it.
local function show(value)
    if type(value) ~= "table" then return type(value) == "string" and ("%q"):format(value) or tostring(value) end
    local parts = {}
    for key, part in pairs(value) do parts[#parts + 1] = show(key) .. "=" .. show(part) end
    table.sort(parts)
    return "{" .. table.concat(parts, " ") .. "}"
end

assert(not pcall(GameUtil.ParseRPC, stream("01 00"), {}), "nothing is defined yet")
local done, message = pcall(GameUtil.RegistMsgDef, 5)
assert(not done and message == "RegistMsgDef: param 1 must be table", message)

local types = {
    { id = 100, type = 13, sub_type = 7 },
    { id = 101, type = 14, sub_type = { { name = "a", type = 1 }, { name = "b", type = 12 } } },
    { id = 102, type = 15, key_type = 3, sub_type = 6 },
    { id = 103, type = 100 },
    { id = 104, type = 13, sub_type = { { name = "x", type = 2 }, { name = "list", type = 103 } } },
    { id = 105, type = 15, key_type = 12, sub_type = { { name = "y", type = 3 } } },
    { id = 106, type = 15, key_type = 10, sub_type = 1 },
    { id = 200, type = 201 }, { id = 201, type = 200 }, { id = 202 },   -- go round in circles
    { id = 203, type = 14, sub_type = { { name = "self", type = 203 } } },
    { id = 204, type = 13, sub_type = 204 },   -- lists in lists, as deep as the server likes
    { id = 205, type = 13, sub_type = {} }, { id = 206, type = 13 }, { id = 207, type = 13, sub_type = 14 },
    { id = 208, type = 14, sub_type = { { type = 1 } } },
}
-- Call 0 has no arguments; the others have one, of the type at this place.
local single = { 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 99 }
for _, define in ipairs(types) do single[#single + 1] = define.id end
local calls, callOf = { { args = {} } }, {}
for _, code in ipairs(single) do
    callOf[code] = #calls
    calls[#calls + 1] = { args = { code } }
end
local define = {
    Type = types,
    Interface = { client = calls },
    Component = { { id = 7, properties = { { type = 3, name = "level" }, { type = 101, name = "pet" } } } },
}
GameUtil.RegistMsgDef(define)

local function parse(code, hex)
    return GameUtil.ParseRPC(stream(("01 %02X"):format(callOf[code]) .. hex), {})[1]
end

for _, case in ipairs({
    { 1, "01", true }, { 1, "02", false }, { 2, "FF", -1 }, { 3, "FF", 255 },
    { 4, "FF FF 03", -32768 }, { 5, "FF FF 07", 65535 }, { 6, "03", -2 }, { 7, "FF FF FF FF 0F", 4294967295 },
    { 8, "01", ("\255"):rep(8) }, { 9, "01", one }, { 10, "00 00 00 3F", 0.5 },
    { 11, "00 00 00 00 00 00 E0 BF", -0.5 }, { 12, "03 61 FF 62", "a\239\191\189b" },   -- mended
    { 100, "02 05 81 01", { 5, 129 } }, { 103, "02 05 81 01", { 5, 129 } },
    { 101, "01 02 68 69", { a = true, b = "hi" } },
    { 102, "01 07 03", { [7] = -2 } }, { 104, "01 FF 01 05", { { x = -1, list = { 5 } } } },
    { 105, "01 01 61 05", { a = { y = 5 } } }, { 204, "02 01 00 00", { { {} }, {} } },
}) do
    local value = parse(case[1], case[2])
    assert(show(value) == show(case[3]), case[1] .. ": " .. show(value))
end

local t = {}
assert(GameUtil.ParseRPC(stream("01 00"), t) == t and show(t) == show({ entity_uuid = one, func_index = 0 }))

-- An appearing unit brings its movement and its components along. Nothing behind it is read.
local function appear(...)
    local unit, input = {}, stream(...)
    input:marshal_byte(126)
    GameUtil.ParseUnitAppear(input, unit)
    assert(input:unmarshal_byte() == 126)
    return unit
end
local minusHalf = "00 00 00 00 00 00 E0 BF"   -- a double
assert(show(appear("01", { 1, 2, 3, 4 }, "04 01", "00")) == show({ one, 1, 2, 3, 4, 4, true }))
assert(show(appear("01", { 1, 2, 3, 4 }, "06 00", { 1, 2, 3, 4, 5 }, minusHalf, { 6, 7, 8 }, "03", { 9 }, "01",
                   "02", "07 02 00 09 01 01 00", "08 00"))
    == show({ one, 1, 2, 3, 4, 6, false, 1, 2, 3, 4, 5, -0.5, 6, 7, 8, -2, 9, true,
              7, { level = 9, pet = { a = true, b = "" } }, 8, {} }))
assert(show(appear("01", { 1, 2, 3, 4 }, "05 00", { 1, 2, 3, 4, 5, 6 }, minusHalf, { 7, 8, 9 }, "01", "01 07 00"))
    == show({ one, 1, 2, 3, 4, 5, false, 1, 2, 3, 4, 5, 6, -0.5, 7, 8, 9, true, 7, {} }))

-- A property that can't be read: the log gets all bytes, and scripts the error.
driver.log()
done, message = pcall(GameUtil.ParseUnitAppear, stream("01", { 0, 0, 0, 0 }, "04 01", "01 09 01 00"), {})
assert(not done and message:find("missing component id :9", 1, true), message)
assert(driver.log()[1].text == "ErrorBytes:01" .. ("0"):rep(32) .. "040101090100")

local unit = {}
GameUtil.ParseUnitTeleport(stream("01", { 1, 2, 3 }, "01"), unit)
assert(show(unit) == show({ one, 1, 2, 3, true }))
local head = stream("01 07 FF FF FF FF 0F FF 05")
assert(show({ GameUtil.ParseEntityComponentsHead(head) }) == show({ one, 7, -1 }) and head:unmarshal_byte() == 5)
unit = {}
GameUtil.ParseEntityComponentsBody(stream("05"), 7, 0, unit)
assert(show(unit) == show({ level = 5 }))

-- What hostile servers send, and what careless scripts define: an error each.
for _, case in ipairs({
    { "a value of 1 bytes", 1, "" },
    { "a value of 5 bytes", 12, "05 61" },
    { "a compressed number", 9, "FF FF FF FF FF FF FF FF FF FF 01" },
    { "a value of 1 bytes was expected at 8 of 8", 100, "FF FF FF FF 0F 00" },
    { "take no byte", 205, "FF FF FF FF 0F" },
    { "more than 100 deep", 204, ("01"):rep(200) },
    { "more than 100 deep", 203, "" },
    { "more than 100 deep", 200, "" }, { "more than 100 deep", 202, "" },
    { "a key that is not a number", 106, "01 00 00 C0 7F 01" },
    { "no type of id 0 is defined", 206, "01 00" },
    { "no type of id 99 is defined", 99, "" },
    { "needs a definition", 13, "00" }, { "needs a definition", 207, "01 00" },
    { "index is nil", 208, "01" },
}) do
    done, message = pcall(parse, case[2], case[3])
    assert(not done and tostring(message):find(case[1], 1, true), case[1] .. ": " .. tostring(message))
end
assert(not pcall(GameUtil.ParseRPC, stream("01 FF 01"), {}), "no such call")
assert(not pcall(GameUtil.ParseEntityComponentsBody, stream("05"), 7, 2, {}), "no such property")
assert(not pcall(GameUtil.ParseEntityComponentsBody, stream("05"), 7, -1, {}))
assert(not pcall(GameUtil.ParseRPC, stream("01 00")), "no table to fill")
assert(not pcall(GameUtil.ParseRPC, nil, {}))

-- An id that comes twice changes nothing.
types[#types + 1] = { id = 100, type = 1 }
done, message = pcall(GameUtil.RegistMsgDef, define)
assert(not done and message:find("id 100 is defined twice", 1, true), message)
assert(parse(3, "05") == 5)
GameUtil.RegistMsgDef({})
assert(not pcall(parse, 3, "05"), "what is missing is empty")

-- A finaliser that registers other definitions in the middle of a parse: the parse keeps those that it began with.
GameUtil.RegistMsgDef({
    Type = { { id = 16, type = 13, sub_type = { { name = "n", type = 3 } } } },
    Interface = { client = { { args = { 16, 16 } } } },
})
local long = OctetsStream.OctetsStream2(Octets.fromString("\1\0" .. "\160\141\6" .. ("\7"):rep(100000) .. "\1\9"))
local hasRun, parsed = false, {}
collectgarbage()
getmetatable(newproxy(true)).__gc = function()
    hasRun = true
    GameUtil.RegistMsgDef({})
end
GameUtil.ParseRPC(long, parsed)
assert(hasRun and #parsed[1] == 100000 and parsed[2][1].n == 9)
