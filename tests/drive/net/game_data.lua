-- The server's frequent news reach their handlers as plain numbers, or in tables that are used again.
local frames = require("frames")

-- Gives the client a payload, its length before it; answers what the named handler is called with.
local function tell(handler, hex)
    local arguments
    local before = _G[handler]
    _G[handler] = function(...) arguments = { ... } end
    local payload = frames.bytes(hex)
    local record = frames.record(34, string.char(#payload, 0, 0, 0) .. payload)
    GameUtil.OnPrtc_GameDataSend(record)
    _G[handler] = before
    assert(not pcall(GameUtil.OnPrtc_GameDataSend, record), "the record is gone after the call")
    return arguments
end
local function expect(handler, hex, ...)
    local came, wanted = tell(handler, hex), { ... }
    assert(#came == #wanted, handler .. " got " .. #came .. " arguments")
    for i, value in ipairs(wanted) do assert(came[i] == value, handler .. " " .. i .. ": " .. tostring(came[i])) end
end
local function expectFields(t, fields)
    for name, value in pairs(fields) do assert(t[name] == value, name .. ": " .. tostring(t[name])) end
end

expect("OnObjectMove", "1A 00  FE FF FF FF  00 00 80 3F  00 00 00 C0  00 00 00 3F  01 00  FF FF  00 01",
       0, -2, 1, -2, 0.5, 1, 65535, 256)
expect("OnObjectTurn", "1B 00  07 00 00 00  02 00  FF FF", 0, 7, 2, 65535)
expect("OnObjectStopSession", "5B 00  07 00 00 00  01 00  02 00  03 00", 0, 7, 1, 2, 3)

-- Pairs of small signed numbers; a negative count is passed on and reads nothing.
local changes = tell("OnObjectNotifyPropDelta", "24 00  07 00 00 00  02  01 FF 02 80")
assert(changes[2] == 7 and changes[3] == 4 and table.concat(changes[4], " ") == "1 -1 2 -128")
changes = tell("OnObjectNotifyPropDelta", "24 00  07 00 00 00  FE")
assert(changes[3] == -4 and #changes[4] == 4, "the table keeps what an earlier payload left")

-- A skill with everything there is to tell, then one with nothing.
local skill = tell("OnObjectPerformSkill", [[56 00  01 00 00 00  02 00  03  4F
    03  0A 00 00 00  0B 00 00 00  FF FF FF FF
    00 00 80 3F  00 00 00 40  00 00 40 40
    FF FF
    00 00 80 40  00 00 A0 40  00 00 C0 40  09 00 00 00]])[2]
expectFields(skill, {
    who = 1, skill = 2, stage = 3, extra_flag = 0x4F, target_count = 3, persist_move = true,
    selfpos_change = true, self_pos_x = 1, self_pos_y = 2, self_pos_z = 3,
    selfdir_change = true, skillmove_dir = 65535,
    has_firstperformpos = true, perform_pos_x = 4, perform_pos_y = 5, perform_pos_z = 6, perform_target_id = 9,
})
assert(table.concat(skill.target_ids, " ") == "10 11 -1")
local same = tell("OnObjectPerformSkill", "56 00  04 00 00 00  05 00  06  00")[2]
assert(same == skill)
expectFields(skill, {
    who = 4, skill = 5, stage = 6, extra_flag = 0, target_count = 0, persist_move = false, selfpos_change = false,
    self_pos_x = 1, selfdir_change = false, skillmove_dir = 0, has_firstperformpos = false, perform_pos_z = 6,
    perform_target_id = 0,
})
tell("OnObjectPerformSkill", "56 00  04 00 00 00  05 00  06  01  01 07 00 00 00")
assert(table.concat(skill.target_ids, " ") == "7 11 -1")

-- A hit: which bits bring a position and a direction along.
local hit = "75 00  01 00 00 00  02 00 00 00  00 00 20 41  "
local position = "00 00 80 3F  00 00 00 40  00 00 40 40  "
local attack = tell("OnObjectBeAttacked", hit .. "00 B4 41 80" .. position .. "07 00  01 02 03 00 04")[2]
expectFields(attack, {
    attacker_id = 1, target_id = 2, damage = 10, flags = 0x8041B400, be_moved = true, be_turned = false, has_pos = true,
    pos_x = 1, pos_y = 2, pos_z = 3, has_dir = true, dir = 7, be_controled = true, pre_ctrl_type = 1, ctrl_type = 2,
    ctrl_time = 3, move_stamp = 4, be_pofang = true, be_crit = true, be_parry = true, be_broken_parry = true,
})
tell("OnObjectBeAttacked", hit .. "00 00 04 00" .. position)
expectFields(attack, { has_pos = true, has_dir = false, be_moved = false, dir = 7, be_crit = false })
tell("OnObjectBeAttacked", hit .. "00 00 08 00  09 00")
expectFields(attack, { has_pos = false, has_dir = true, be_turned = true, dir = 9, be_controled = false })
expectFields(attack, { pre_ctrl_type = 0, ctrl_type = 0, ctrl_time = 0, move_stamp = 0 })

-- The server's time sets the clock.
tell("ProcessGameDataSend", "1F 00  00 00 00 00 00 40 8F 40  00 00 00 00")   -- 1000 ms, and no handler
assert(math.abs(GameUtil.GetServerMillisecondsTime() - 1000) < 1, GameUtil.GetServerMillisecondsTime())
tell("ProcessGameDataSend", "1F 00  00 00 00 00 00 40 7F 42  00 00 00 00")   -- in the year 2038
assert(math.abs(GameUtil.GetServerGMTTime() + 2147483648) <= 1, GameUtil.GetServerGMTTime())

-- Scripts read any other command themselves.
local other = tell("ProcessGameDataSend", "2A 00  05 00 00 00")
assert(other[1] == 42 and other[3] == 0 and other[2]:ReadInt32() == 5 and other[2].position == other[2].length)

-- They may keep the reader for later, whatever becomes of the frame's stream.
local kept
function ProcessGameDataSend(_, reader) kept = reader end
local reused = frames.record(34, frames.bytes("03 00 00 00  2A 00  05"))
local stream = GameUtil.GetProtoStream(reused)
GameUtil.OnPrtc_GameDataSend(reused)
stream:replace("something else")
assert(kept:ReadByte() == 5)

-- What hostile servers send: an error each, and nothing is read beyond the payload.
for text, bytes in pairs({
    ["a value of 255 bytes was expected at 4 of 6"] = "\255\0\0\0\26\0",
    ["a value of 4294967295 bytes was expected at 4 of 6"] = "\255\255\255\255\26\0",
    ["a value of 2 bytes was expected at 0 of 1"] = "\1\0\0\0\26",
    ["a value of 4 bytes was expected at 2 of 5"] = "\5\0\0\0\26\0\1\1\1\1\1\1\1\1",
    ["a value of 4 bytes was expected at 0 of 0"] = "",
}) do
    local record = frames.record(34, bytes)
    local done, message = pcall(GameUtil.OnPrtc_GameDataSend, record)
    assert(not done and message:find(text, 1, true), message)
    assert(GameUtil.GetProtoStream(record):size() == #bytes, "the record is still there")
end
assert(not pcall(GameUtil.OnPrtc_GameDataSend, frames.stream("00")), "a stream is no record")
assert(not pcall(GameUtil.OnPrtc_GameDataSend, nil))

-- What was handled how often, for whoever looks for slow handlers.
GameUtil.ProtocolStatistic(true)
tell("OnObjectTurn", "1B 00  07 00 00 00  02 00  FF FF")
tell("ProcessGameDataSend", "2A 00")
tell("ProcessGameDataSend", "2A 00")
GameUtil.ProtocolStatistic(false)
tell("ProcessGameDataSend", "2A 00")
local report = io.open("prot_static.csv"):read("*a")
os.remove("prot_static.csv")
assert(report:find("^27,1,[%d.E-]+\n42,2,[%d.E-]+\n$"), report)
