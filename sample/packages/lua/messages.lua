-- The messages that the game and its server exchange: protocol buffers, in frames whose protocol id is the message id.
local messages = {}

-- The fields that the game uses, in the order of their tags; others are skipped. Integers are never negative.
local types = {
    WorldPos = { "1 float x", "2 float y", "3 float z" },
    EntityPos = { "1 WorldPos pos", "2 float dir" },

    CSEnterGame = { id = 12000, "2 integer token", "3 string account" },
    SCEnterGame = { id = 12001, "2 integer errcode", "4 integer scene_id", "5 EntityPos pos" },
    CSEnterScene = { id = 12004, "2 integer token", "3 integer scene_id", "4 EntityPos pos" },
    SCEnterScene = { id = 12005, "2 integer errcode" },
    SCNewEntity = { id = 12012, "2 integer entity_id", "3 EntityPos pos" },
    SCDelEntity = { id = 12013, "2 integer entity_id" },
    CSMove = {
        id = 13008, "2 integer operator_type", "3 WorldPos pos", "4 integer face_dir", "5 integer move_dir",
        "6 integer time_stamp", "7 integer move_speed", "8 integer move_steps", "9 integer use_time",
    },
    SCBroadCastPlayerMove = {
        id = 13011, "2 integer entity_id", "3 WorldPos PosInfo", "6 integer FaceDir", "7 integer UseTime",
    },
}

-- A field is its tag and form in one integer, then its value. An integer has 7 bits a byte, the lowest first, and the
-- top bit set on all but the last; strings and records begin with their size.
local forms = { integer = 0, string = 2, float = 5 }

local function writeInteger(stream, value)
    while value >= 128 do
        stream:marshal_byte(value % 128 + 128)
        value = math.floor(value / 128)
    end
    stream:marshal_byte(value)
end

local write = {
    [0] = writeInteger,
    [2] = function(stream, bytes) stream:marshal_string_compress(bytes) end,
    [5] = function(stream, value) stream:marshal_float(value) end,
}

-- Readers get the stream and where its cursor is; they answer the value and where the cursor is then.
local function readInteger(stream, at)
    local value, place = 0, 1
    repeat
        local byte = stream:unmarshal_byte()
        value, place, at = value + byte % 128 * place, place * 128, at + 1
    until byte < 128
    return value, at
end

local read = {
    [0] = readInteger,
    [1] = function(stream, at) return stream:unmarshal_double(), at + 8 end,
    [2] = function(stream, at)
        local size, from = readInteger(stream, at)
        return stream:getBytes():sub(from + 1, from + size), stream:position2(from + size)
    end,
    [5] = function(stream, at) return stream:unmarshal_float(), at + 4 end,
}

local names = {}   -- of messages, by their ids
for name, type in pairs(types) do
    if type.id then names[type.id] = name end
    type.byTag = {}
    for i, text in ipairs(type) do
        local tag, kind, field = text:match("(%d+) (%w+) ([%w_]+)")
        type[i] = { tag = tonumber(tag), name = field, form = forms[kind] or 2, record = types[kind] }
        type.byTag[type[i].tag] = type[i]
    end
end

local function streamOf(bytes)
    return OctetsStream.OctetsStream():push_bytes(bytes, #bytes)
end

local function encode(type, message)
    local stream = OctetsStream.OctetsStream()
    for _, field in ipairs(type) do
        local value = message[field.name]
        if value then
            writeInteger(stream, field.tag * 8 + field.form)
            write[field.form](stream, field.record and encode(field.record, value) or value)
        end
    end
    return stream:getBytes()
end

local function decode(type, stream, at)
    local message = {}
    while at < stream:size() do
        local mark, value
        mark, at = readInteger(stream, at)
        value, at = read[mark % 8](stream, at)
        local field = type.byTag[math.floor(mark / 8)]
        if field then
            message[field.name] = field.record and decode(field.record, streamOf(value), 0) or value
        end
    end
    return message
end

function messages.IdOf(name)
    return types[name].id
end

-- A whole frame, ready to be sent.
function messages.Write(name, message)
    local type = types[name]
    local body = encode(type, message)
    local frame = OctetsStream.OctetsStream()
    frame:marshal_uint(4 + #body)
    frame:marshal_uint(type.id)
    return frame:push_bytes(body, #body)
end

-- The name and the fields of a received frame's message; nothing for one that isn't listed here.
function messages.Read(frame)
    frame:position2(4)
    local name = names[frame:unmarshal_uint()]
    if name then return name, decode(types[name], frame, 8) end
end

return messages
