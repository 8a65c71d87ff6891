-- A server of ours on loopback that returns every frame, and frames for it.
local peer = {}

-- Options: see sample/server/main.cpp; with "--echo 0" it is the game's server. It ends with the pipe, which the caller
-- keeps.
function peer.start(options)
    local pipe = assert(io.popen(("'%s' --echo 1 %s"):format(os.getenv("GAME_SERVER"), options or "")))
    return assert(pipe:read("*n"), "the server tells its port"), pipe
end

function peer.frame(id, text)
    local frame = OctetsStream.OctetsStream()
    frame:marshal_uint(4 + #text)
    frame:marshal_uint(id)
    return frame:push_bytes(text, #text)
end

-- Whether this is the error that the client logs when a server goes away.
function peer.isBrokenRead(text)
    return text:find("nothing can be received", 1, true) ~= nil
end

return peer
