-- The whole client, from the update screen to the release of everything: lua/play_through.lua plays it.
--! timeout 600
local updated = dofile(os.getenv("DRIVE") .. "/sample/lua/updated_client.lua")
updated.publish()
local written = updated.play("play_through.lua", "--early --size 640x360")
assert(written == "played to the end", written)
