-- Starts clients of the sample as `./run --update` does, with an asset folder and a web server of this test's own.
local folder, build = GameUtil.GetAssetsPath(), os.getenv("BUILD")
local updated = { assets = folder .. "/client", web = folder .. "/Patch" }

local url = require("http_server")(updated.web)
local config = assert(io.open(build .. "/assets/config/all_platform_config.xml")):read("*a")
require("write_file")(folder .. "/config.xml", (config:gsub("http://127.0.0.1:29080", url)))

function updated.publish()
    assert(os.execute(("'%s/update/publish.sh' '%s' '%s'"):format(os.getenv("SAMPLE"), build, folder)) == 0)
end

-- Has a script of this folder play one, and returns what it has written.
function updated.play(script, options)
    local client = io.popen(table.concat({ "'" .. build .. "/client' --headless --set IsBeta=true",
        "--set NoAudioUpdate=false --assets '" .. updated.assets .. "'",
        "--set 'platform_config_path_by_web=" .. folder .. "/config.xml'", options,
        "--drive '" .. os.getenv("DRIVE") .. "/sample/lua/" .. script .. "'" }, " "))
    local written = client:read("*a")
    client:close()
    return written
end

return updated
