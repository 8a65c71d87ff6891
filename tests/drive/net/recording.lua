-- Scripts record frames, play the recording in place of a server, and get a report of it.
local frames = require("frames")
local path, report = EntryPoint.AssetsPath .. "/protocol.dat", EntryPoint.AssetsPath .. "/protolog.txt"

local function read(path)
    local file = assert(io.open(path, "rb"))
    local bytes = file:read("*a")
    file:close()
    return bytes
end
local function lastError()
    local log = driver.log()
    return log[#log].text
end

-- Nothing is open.
assert(not pcall(GameUtil.ReplayProtocolBegin), "there is no recording")
assert(select("#", GameUtil.ReadProtocol()) == 0 and lastError() == "proto_br == null")
GameUtil.RecordProtocol(nil)
assert(lastError() == "proto_bw == null")
GameUtil.RecordProtocolFlush()
GameUtil.RecordProtocolEnd()

-- What scripts write and what the client writes lies in the order of the calls.
local frame = frames.record(34, frames.bytes("0A 00 00 00  2A 00 01 02 03 04 05 06 07 08"))
GameUtil.GetProtoStream(frame):unmarshal_uint()   -- recorded from the first byte, whatever was read
local writer = GameUtil.RecordProtocolBegin()
writer:WriteInt32(1)
for _ = 1, 6 do writer:WriteSingle(0.5) end
writer:WriteInt32(1)
GameUtil.RecordProtocol(frame)
local flushed = #read(path)
writer:WriteSingle(0.5)
writer:WriteInt32(2)
writer:WriteSingle(0.75)
assert(#read(path) == flushed)
GameUtil.RecordProtocolFlush()
assert(#read(path) == flushed + 12)
writer:WriteInt32(0)
GameUtil.RecordProtocolEnd()

local reader = GameUtil.ReplayProtocolBegin()
assert(reader:ReadInt32() == 1)
for _ = 1, 6 do reader:ReadSingle() end
assert(reader:ReadInt32() == 1)
local replayed, type = GameUtil.ReadProtocol()
assert(type == 34 and GameUtil.GetProtoStream(replayed):getBytes() == GameUtil.GetProtoStream(frame):getBytes())
assert(GameUtil.GetProtoStream(replayed):unmarshal_uint() == 10, "read from the first byte on")
assert(reader:ReadSingle() == 0.5 and reader:ReadInt32() == 2 and reader:ReadSingle() == 0.75)
assert(reader:ReadInt32() == 0 and not pcall(GameUtil.ReadProtocol))
GameUtil.ReplayProtocolEnd()

GameUtil.ReportProtocolRecord()
assert(read(report) == "    cmd = 42 time = 500\r\nframe 0 time = 750\r\n", read(report))

-- Other records, and bytes behind the end, which are an error that hides nothing.
local header, half = ("\0"):rep(28), "\0\0\0\63"
frames.write(header .. "\3\0\0\0" .. half:rep(3) .. "\9\0\0\0" .. half:rep(6)
    .. "\1\0\0\0\246\1\0\0\2\0\0\0\5\1" .. half .. "\1\0\0\0\7\0\0\0\0\0\0\0" .. half
    .. ("\2\0\0\0" .. half):rep(2) .. "\0\0\0\0more")
GameUtil.ReportProtocolRecord()
assert(lastError() == "wrong proto file")
assert(read(report) == "    ds = 261 time = 500\r\n    pro = 7 time = 500\r\n"
    .. "frame 0 time = 500\r\nframe 1 time = 500\r\n")

-- A new recording ends the one that is written or read; the file is its own from the beginning.
writer = GameUtil.RecordProtocolBegin()
writer:WriteInt32(5)
GameUtil.ReplayProtocolBegin()
assert(#read(path) == 4, "nothing written is lost")
GameUtil.RecordProtocolBegin()
GameUtil.ReadProtocol()
assert(lastError() == "proto_br == null" and #read(path) == 0)
GameUtil.RecordProtocolEnd()

-- Either end closes the file, and what is still held can't be used any more.
for _, finish in ipairs{ GameUtil.RecordProtocolEnd, GameUtil.ReplayProtocolEnd } do
    writer = GameUtil.RecordProtocolBegin()
    writer:WriteBytes(header)
    finish()
    assert(#read(path) == #header and not pcall(writer.WriteInt32, writer, 1))
    reader = GameUtil.ReplayProtocolBegin()
    finish()
    assert(not pcall(reader.ReadInt32, reader) and not pcall(reader.ReadBytes, reader, 1))
end
GameUtil.ReplayProtocolBegin()
GameUtil.RecordProtocolEnd()
assert(select(2, pcall(GameUtil.ReadProtocol)):find("closed"))
GameUtil.ReplayProtocolEnd()

-- A long recording is read from its file piece by piece, with values that lie across the pieces' borders.
writer = GameUtil.RecordProtocolBegin()
writer:WriteByte(7)
for i = 1, 40000 do writer:WriteInt32(i) end
writer:WriteBytes(("long"):rep(50000))
reader = GameUtil.ReplayProtocolBegin()
assert(reader:ReadByte() == 7 and reader.length == 360001)
for i = 1, 40000 do assert(reader:ReadInt32() == i) end
assert(reader:ReadAllBytes() == ("long"):rep(50000) and reader.position == 360001 and reader:ReadBytes(1) == "")
reader = GameUtil.ReplayProtocolBegin()
io.open(path, "wb"):close()
assert(not pcall(reader.ReadByte, reader), "the file was cut short meanwhile")

-- A client that ends in the middle of a recording loses nothing.
local script = EntryPoint.AssetsPath .. "/recorder.lua"
require("write_file")(script, "GameUtil.RecordProtocolBegin():WriteBytes('last words')")
os.execute(("%s --assets '%s' --drive '%s'"):format(os.getenv("CLIENT"), EntryPoint.AssetsPath, script))
assert(read(path) == "last words", read(path))

-- Broken recordings: an error each, and the last report stays.
for _, bytes in ipairs({
    "", header, header .. "\1\0\0\0", header .. "\1\0\0\0\7\0\0\0\255\255\255\255" .. half,
    header .. "\1\0\0\0\7\0\0\0\5\0\0\0" .. half, header .. "\1\0\0\0\246\1\0\0\1\0\0\0\5" .. half,
    header .. "\1\0\0\0\34\0\0\0\6\0\0\0\255\255\255\255\1\1" .. half, header .. "\3\0\0\0" .. half,
}) do
    frames.write(bytes)
    assert(not pcall(GameUtil.ReportProtocolRecord), #bytes)
end
assert(read(report):find("ds = 261", 1, true))

-- A replay begins without a server.
local peer = require("peer")
local port, server = peer.start()
local hub = ECGameSession.Instance()
local id = hub:ConnectToServer("127.0.0.1", port)
driver.wait(function() return hub:IsClientConnected(id) end)
GameUtil.OnReplayProtocolStart()
assert(not hub:IsClientConnected(id))
