-- The scripts' filter takes a command from the client: they read it themselves, as they do unknown ones.
--! options --lua @DRIVE@/startup/lua
local frames = require("frames")

local command, id
function ProcessGameDataSend(number, reader) command, id = number, reader:ReadInt32() end
function OnObjectTurn() error("filtered") end
GameUtil.OnPrtc_GameDataSend(frames.record(34, frames.bytes("0A 00 00 00  1B 00  07 00 00 00  02 00  FF FF")))
assert(command == 27 and id == 7)
