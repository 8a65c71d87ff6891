-- Version 2 of the sample is published as `./run --update` does, and a client of version 1 shows it at its next start.
local folder, build = GameUtil.GetAssetsPath(), os.getenv("BUILD")

-- The sample's own configuration, with the address of this test's server.
local url = require("http_server")(folder .. "/Patch")
local config = assert(io.open(build .. "/assets/config/all_platform_config.xml")):read("*a")
require("write_file")(folder .. "/config.xml", (config:gsub("http://127.0.0.1:29080", url)))
local function play()
    return io.popen(table.concat({ build .. "/client --headless --size 64x64 --set IsBeta=true --set NoAudioUpdate=false",
        "--assets " .. folder .. "/client --set platform_config_path_by_web=" .. folder .. "/config.xml",
        "--drive " .. os.getenv("DRIVE") .. "/sample/lua/look_at_balloon.lua" }, " ")):read("*a")
end

require("write_file")(folder .. "/Patch/version.txt", "Version:    1.0.1/1.0.1\nProject:    sample\n")
local function run(command) assert(os.execute(command) == 0, command) end
run(("cp %s/update/version.xml %s/Patch"):format(os.getenv("SAMPLE"), folder))
run(("cp -r %s/assets/Audio/GeneratedSoundBanks/Android %s/Patch/audio"):format(build, folder))
local seen = play()
assert(seen == "1.0.1 grey still", seen)
assert(io.open(folder .. "/client/cache/models/materials/balloon.mat.z3kext"), "the cache has the old material now")

run(("%s/update/publish.sh %s %s"):format(os.getenv("SAMPLE"), build, folder))
seen = play()
assert(seen == "1.0.2 pink swaying", seen)
run(("cmp %s/sample/media/version2/valley.bnk %s/client/valley.bnk"):format(build, folder))
assert(not io.open(folder .. "/client/Init.bnk"), "the other bank hasn't changed")

-- This client has no update and no version file.
assert(table.concat(GameUtil.GetLocalResourceVersion(), ".") == "-1.0.0")
assert(GameUtil.GetLocalPreviewPackMd5() == "" and GameUtil.GetServerPreviewPackMd5() == "")
