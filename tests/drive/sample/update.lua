-- Version 2 of the sample is published as `./run --update` does, and a client of version 1 shows it at its next start.
local updated = dofile(os.getenv("DRIVE") .. "/sample/lua/updated_client.lua")
local build = os.getenv("BUILD")
local function run(command) assert(os.execute(command) == 0, command) end
local function play() return updated.play("look_at_balloon.lua", "--size 64x64") end

require("write_file")(updated.web .. "/version.txt", "Version:    1.0.1/1.0.1\nProject:    sample\n")
run(("cp '%s/update/version.xml' '%s'"):format(os.getenv("SAMPLE"), updated.web))
run(("cp -r '%s/assets/Audio/GeneratedSoundBanks/Android' '%s/audio'"):format(build, updated.web))
local seen = play()
assert(seen == "1.0.1 grey still", seen)
assert(io.open(updated.assets .. "/cache/models/materials/balloon.mat.z3kext"), "the cache has the old material now")

updated.publish()
seen = play()
assert(seen == "1.0.2 pink swaying", seen)
run(("cmp '%s/sample/media/version2/valley.bnk' '%s/valley.bnk'"):format(build, updated.assets))
assert(not io.open(updated.assets .. "/Init.bnk"), "the other bank hasn't changed")

-- This client has no update and no version file.
assert(table.concat(GameUtil.GetLocalResourceVersion(), ".") == "-1.0.0")
assert(GameUtil.GetLocalPreviewPackMd5() == "" and GameUtil.GetServerPreviewPackMd5() == "")
