-- Any bytes at all, and good messages with damage: the readers answer or raise, and go on to read good ones. What is
-- found here becomes a case in the test of its reader.
local frames = require("frames")
local fuzz = require("fuzz")

GameUtil.RegistMsgDef({
    Type = {
        { id = 16, type = 13, sub_type = 12 },
        { id = 17, type = 14, sub_type = { { name = "id", type = 9 }, { name = "items", type = 16 },
                                           { name = "next", type = 18 } } },
        { id = 18, type = 13, sub_type = 17 },
        { id = 19, type = 15, key_type = 10, sub_type = { { name = "all", type = 18 }, { name = "by", type = 19 } } },
        { id = 20, type = 15, key_type = 17, sub_type = 20 },
        { id = 21, type = 13, sub_type = {} },   -- of records that take no byte
    },
    Interface = { client = { { args = { 17, 19, 4, 5, 8 } }, { args = { 18, 21 } }, { args = { 20, 19 } } } },
    Component = { { id = 1, properties = { { name = "a", type = 17 }, { name = "b", type = 19 } } } },
})

-- Small numbers are likely lengths and ids.
local function random(size)
    return (fuzz.bytes(size):gsub(".", function(byte) return fuzz.random(3) > 1 and string.char(byte:byte() % 7) end))
end

local function reader(name)
    return function(bytes)
        return GameUtil[name](OctetsStream.OctetsStream2(Octets.fromString(bytes)), {})
    end
end
local function onRecord(bytes)
    GameUtil.OnPrtc_GameDataSend(frames.record(34, string.char(#bytes % 256, 0, 0, 0) .. bytes))
end
for _, handler in ipairs({ "ProcessGameDataSend", "OnObjectMove", "OnObjectNotifyPropDelta", "OnObjectPerformSkill",
                           "OnObjectBeAttacked" }) do
    _G[handler] = function() end
end

local largest = 0
local function replay(bytes)
    frames.write(bytes)
    local file = GameUtil.ReplayProtocolBegin()
    while file:ReadInt32() == 1 do
        largest = math.max(largest, GameUtil.GetProtoStream((GameUtil.ReadProtocol())):size())
    end
end

local record = "01 " .. "02 01 61 00" .. "01 02 00 00 "
local header = ("00 "):rep(28)
local readers = {
    { 10000, reader("ParseRPC"), "01 00 " .. record .. "01 00 00 80 3F 00 00 03 05 05" },
    { 10000, reader("ParseRPC"), "01 01 02 " .. record .. record .. "00" },
    { 10000, reader("ParseRPC"), "01 02 01 " .. record .. "00 00" },
    { 10000, reader("ParseUnitAppear"), "01 " .. ("00 "):rep(16) .. "04 01 01 01 02 00 " .. record .. "01 00" },
    { 500, onRecord, "56 00  01 00 00 00  02 00  03  07  01  0A 00 00 00 " .. ("00 "):rep(14) },
    { 500, onRecord, "75 00" .. ("00 "):rep(12) .. "00 80 01 00 " .. ("00 "):rep(19) },
    { 500, onRecord, "24 00  07 00 00 00  02  01 FF 02 80" },
    { 500, onRecord, "1F 00 " .. ("00 "):rep(12) },
    { 1000, replay, ("01 00 00 00 22 00 00 00 03 00 00 00 61 62 63 "):rep(3) .. "00 00 00 00" },
    { 1000, function(bytes)
        frames.write(bytes)
        GameUtil.ReportProtocolRecord()
    end, header .. "01 00 00 00 22 00 00 00 06 00 00 00 02 00 00 00 05 05 00 00 00 3F"
        .. "02 00 00 00 00 00 00 3F  00 00 00 00" },
}
for number, case in ipairs(readers) do
    local rounds, read, good = fuzz.rounds(case[1]), case[2], frames.bytes(case[3])
    read(good)
    local answers = 0
    for round = 1, rounds do
        answers = answers + (pcall(read, round % 4 == 0 and random(fuzz.random(61) - 1) or fuzz.damaged(good)) and 1 or 0)
        if round % 1000 == 0 then
            driver.log()
            assert(collectgarbage("count") < 200000, "memory of case " .. number)
        end
    end
    assert(rounds < 500 or answers > 0 and answers < rounds, "case " .. number .. ": " .. answers)
    read(good)
end
assert(largest < 100, "no frame is larger than its file")
