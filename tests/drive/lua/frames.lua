-- Bytes written out by hand, and frame records made of them: scripts get those only out of a recording.
local frames = {}

-- "0A ff" gives two bytes; anything between the digits is skipped.
function frames.bytes(hex)
    return (hex:gsub("[^%x]", ""):gsub("%x%x", function(byte) return string.char(tonumber(byte, 16)) end))
end

-- Out of such texts, and of lists of floats.
function frames.stream(...)
    local stream = OctetsStream.OctetsStream()
    for _, part in ipairs({ ... }) do
        if type(part) == "string" then
            stream:push_bytes(frames.bytes(part), #frames.bytes(part))
        else
            for _, number in ipairs(part) do stream:marshal_float(number) end
        end
    end
    return stream
end

-- Replaces the recording.
function frames.write(bytes)
    local path = EntryPoint.AssetsPath .. "/protocol.dat"
    os.remove(path)   -- a file that is cut short waits for the disk
    require("write_file")(path, bytes)
end

function frames.record(type, bytes)
    frames.write(string.char(type, 0, 0, 0, #bytes % 256, math.floor(#bytes / 256), 0, 0) .. bytes)
    GameUtil.ReplayProtocolBegin()
    local record = GameUtil.ReadProtocol()
    GameUtil.ReplayProtocolEnd()
    return record
end

return frames
