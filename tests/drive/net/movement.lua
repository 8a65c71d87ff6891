-- The frequent movement messages, and what else scripts need to speak to a server: its time, texts of 64-bit numbers.
local frames = require("frames")

local function expect(name, input, ...)
    local wanted, came = { ... }, { GameUtil[name](input) }
    assert(#came == #wanted, name .. " returned " .. #came)
    for i, value in ipairs(wanted) do assert(came[i] == value, name .. " " .. i .. ": " .. tostring(came[i])) end
    assert(not pcall(input.unmarshal_byte, input), "all was read")
end
local five = "\5\0\0\0\0\0\0\0"
local half = "00 00 00 00 00 00 E0 3F"   -- a double
expect("ParseMoveProtocol", frames.stream("05", { 1, 2, 3, 4 }, "03", { 5 }, "FF FF FF FF 0F"),
       five, 1, 2, 3, 4, -2, 5, -1)
expect("ParseParabolaMoveProtocol", frames.stream("05", { 1, 2, 3, 4, 5, 6 }, half, { 7, 8, 9 }, "01"),
       five, 1, 2, 3, 4, 5, 6, 0.5, 7, 8, 9, true)
expect("ParseLineMoveProtocol", frames.stream("05", { 1, 2, 3, 4, 5 }, half, { 6, 7, 8 }, "04", { 9 }, "02"),
       five, 1, 2, 3, 4, 5, 0.5, 6, 7, 8, 2, 9, false)
expect("ParseStopMotionProtocol", frames.stream("05", { 1, 2, 3 }), five, 1, 2, 3)
expect("ParseUnitHideProtocol", frames.stream("05 01"), five, true)
assert(not pcall(GameUtil.ParseStopMotionProtocol, frames.stream("05", { 1, 2 })))

-- Clocks stand still within a frame.
local now = GameUtil.GetMillisecondsFromEpoch()
assert(GameUtil.GetDateTime() == ("%.0f"):format(now))
assert(GameUtil.GetServerSendTime(0) == now % 65536 and GameUtil.GetServerSendTime(1) == (now + 1) % 65536)
local _, sinceStart = GameUtil.GetServerSendTime(0)
local ticks = GameUtil.GetTickCount()
driver.wait(60)
assert(GameUtil.GetMillisecondsFromEpoch() - now == GameUtil.GetTickCount() - ticks)
assert(select(2, GameUtil.GetServerSendTime(0)) == sinceStart + GameUtil.GetTickCount() - ticks)
now = GameUtil.GetMillisecondsFromEpoch()
assert(GameUtil.GetServerDeltaTime(now + 7) == 7)
assert(GameUtil.GetServerMillisecondsTime() == now and math.abs(GameUtil.GetServerGMTTime() - now / 1000) <= 1)
GameUtil.OnDealServerDataSend(123456, 5000)
assert(GameUtil.GetServerMillisecondsTime() == now, "no frame with this id ever came")

-- The server answers: its time was told when the frame came.
local peer = require("peer")
local hub = ECGameSession.Instance()
local port, server = peer.start()
local id = hub:ConnectToServer("127.0.0.1", port)
hub:SendLuaProtocol(34, peer.frame(4294967295, ""), id)
driver.wait(function() return hub:GetProtocols() end)
GameUtil.OnDealServerDataSend(-1, 5000)
assert(math.abs(GameUtil.GetServerMillisecondsTime() - 5000) < 5000, GameUtil.GetServerMillisecondsTime())
hub:Close()

-- The driver runs in the zone that it was started in; os.date tells the same.
local function date(seconds)
    local d = os.date("*t", seconds)
    return table.concat({ d.year, d.month, d.day, d.wday - 1, d.hour, d.min, d.sec }, " ")
end
assert(table.concat({ GameUtil.SystemLocalTime(951825599.9) }, " ") == date(951825599))
now = math.floor(GameUtil.GetMillisecondsFromEpoch() / 1000)
assert(table.concat({ GameUtil.SystemLocalTime() }, " ") == date(now))
assert(table.concat({ GameUtil.SystemLocalTime("86400") }, " ") == date(86400), "a number may come as a text")
for _, time in ipairs({ 1e18, 1e300, 0 / 0 }) do
    assert(not pcall(GameUtil.SystemLocalTime, time), "a year beyond counting")
end

assert(GameUtil.Int64FromString("-1") == ("\255"):rep(8) and GameUtil.Int64FromString("1x") == ("\0"):rep(8))
assert(not pcall(GameUtil.Int64FromString, nil))
local scratch = GameUtil.GetProto()
scratch:marshal_byte(5)
assert(scratch:getBytes() == ("\0"):rep(1024) .. "\5" and scratch:unmarshal_byte() == 0)

assert(GameUtil.Int64FromString("+5") == "\5\0\0\0\0\0\0\0" and GameUtil.Int64FromString("+-5") == ("\0"):rep(8))
