-- Quitting at any moment loses no line of the log, and waits for nothing: not for loads, a movie, sounds or a server.
local folder, build = GameUtil.GetAssetsPath(), os.getenv("BUILD")
local port, server = require("peer").start("--silent 1")
local function number(command) return assert(io.popen(command):read("*n"), command) end

for _, frames in ipairs({ 0, 2, 5, 40 }) do
    local home = ("%s/after_%d"):format(folder, frames)
    require("write_file")(home .. ".lua", ([[
        driver.key("c", true)
        driver.wait(%d)
        for i = 1, 500 do warn("line " .. i) end
        os.execute("date +%%s%%3N")
    ]]):format(frames))
    local client = io.popen(table.concat({ "export XDG_DATA_HOME='" .. home .. "' &&",
        "'" .. os.getenv("PACK") .. "' overlays >&2 &&",
        "'" .. build .. "/client' --headless --size 64x64 --set UserName=anna",
        "--set ServerIP=127.0.0.1 --set ServerPort=" .. port,
        "--drive '" .. home .. ".lua' 2>/dev/null && date +%s%3N" }, " "))
    local lastLine, ended = client:read("*n", "*n")
    client:close()
    io.stderr:write(("after %d frames: %d ms\n"):format(frames, ended - lastLine))
    assert(ended - lastLine < 10000, "it has waited for something")   -- a few hundredths of a second on a quiet machine

    local lines = number(("cat '%s'/game_client/files/logs/*.txt | grep -c 'LUA:line '"):format(home))
    assert(lines == 500, lines)
end
server:close()
