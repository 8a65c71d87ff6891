-- The time limit of a directory request begins with the request, however long its frame has lasted by then. A driven
-- client's clocks stand still within a frame, so a second one runs in real time.
local write = require("write_file")
local folder = EntryPoint.AssetsPath .. "/real_time"
assert(os.execute(("mkdir '%s' && cp -r '%s/lua/Types' '%s'"):format(folder, os.getenv("DRIVE"), folder)) == 0)
write(folder .. "/config.xml", "<all><android><dir_server address='http://127.0.0.1:1' port='80'/></android></all>")
write(folder .. "/preload.lua", [[
    local preload = dofile(os.getenv("DRIVE") .. "/lua/preload.lua")
    function StartGame()
        os.execute("sleep 0.4")
        local start = GameUtil.GetTickCount()
        GameUtil.RefreshDir(0.3, function()
            print("waited " .. GameUtil.GetTickCount() - start)
            os.exit(0)
        end)
    end
    return preload
]])

local command = ("%s --lua '%s' --set 'platform_config_path_by_web=%s/config.xml' 2>&1"):format(
    os.getenv("CLIENT"):gsub(" '%-%-drive' .*", ""), folder, folder)
local output = assert(io.popen(command)):read("*a")
assert(tonumber(output:match("waited (%d+)") or 0) >= 299, output)
