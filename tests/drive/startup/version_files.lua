-- The start-up object fetches the directory server's files. A failure is told in the log and ends nothing else.
local folder = EntryPoint.AssetsPath .. "/web"
require("write_file")(folder .. "/half/version.xml", "<version/>")
local url = require("http_server")(folder)
local boot = Scene.Find("Boot"):GetComponent("EntryPoint")

local function fetch(start, ending)
    driver.log()
    start()
    local lines = {}
    driver.wait(function()
        for _, entry in ipairs(driver.log()) do lines[#lines + 1] = entry.text end
        return lines[#lines] and lines[#lines]:find(ending)
    end)
    return table.concat(lines, "\n")
end

local log = fetch(function() boot:GetVersonFile(url .. "/echo") end, "^ Get ok 2 : =")
assert(EntryPoint.patchWebUrl == url .. "/echo")
local time = log:match("GET /echo/version.txt(%?time=%d+) HTTP")
assert(log:find("GET /echo/version.xml" .. time .. " HTTP", 1, true), log)

log = fetch(function() boot:GetVersonFile(url .. "/half") end, "^ Get ok 2 : =<version/>$")
assert(log:find("404", 1, true), log)

-- A platform configuration counts once it is there as a whole.
local file = folder .. "/config.xml"
local function download(address, ending)
    return fetch(function() boot:StartDownloadPlatformConfig(address, file) end, ending)
end
download(url .. "/none.xml", "404")
download(url .. "/cut", "bytes remaining")
assert(EntryPoint.platform_config_path_by_web == "" and not io.open(file))
download(url .. "/half/version.xml", "filePath =")
assert(EntryPoint.platform_config_path_by_web == file and io.open(file):read("*a") == "<version/>")
file = "/nowhere/config.xml"
download(url .. "/echo", "^download exception:")
assert(EntryPoint.platform_config_path_by_web ~= file)

-- What stalls holds up neither the frames nor the end, and ends with its host.
boot:GetVersonFile(url .. "/stalls")
driver.wait(3)
GameUtil.ReleaseAll()
driver.wait(3)
assert(boot.isnil)
