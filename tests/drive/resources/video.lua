-- A video is fetched when it is missing, and is a file only when all of it has come.
local A = EntryPoint.AssetsPath
local url = require("http_server")(A .. "/web")
require("write_file")(A .. "/web/intro.mp4", "moving\0pictures")
local file = A .. "/videos/new/intro.mp4"

local heard, progress
local function check(address, path)
    heard, progress = {}, {}
    local function hear(what) return function() heard[#heard + 1] = what end end
    DownLoadVideos.RegisterCall(hear("there"), hear("missing"), hear("failed"), function(percent)
        progress[#progress + 1] = percent
    end)
    DownLoadVideos.StartCheckFile(address, path or file)
    return table.concat(heard, " ")
end
local function download()
    DownLoadVideos.DownLoadVideo()
    driver.wait(function() return heard[2] end)
    driver.wait(70)
    return table.concat(heard, " ")
end

driver.log()
assert(check("") == "" and driver.log()[1].text == "路径空了  url:   path:" .. file)

for _, address in ipairs({ url .. "/nothing", "no address" }) do
    assert(check(address) == "missing" and download() == "missing failed" and not io.open(file), address)
end

-- Progress is told once a second, until the download is stopped.
check(url .. "/stalls")
DownLoadVideos.DownLoadVideo()
driver.wait(function() return progress[#progress] == 10 end)
local before = #progress
driver.wait(150)
assert(#progress == before + 2)
DownLoadVideos.StopLoadVideo()
driver.wait(150)
assert(#progress == before + 2 and #heard == 1)

-- The very first report, which comes inside the call, may stop it too.
local reports = 0
DownLoadVideos.RegisterCall(nil, nil, nil, function()
    reports = reports + 1
    DownLoadVideos.StopLoadVideo()
end)
DownLoadVideos.DownLoadVideo()
driver.wait(150)
assert(reports == 1)

assert(check(url .. "/intro.mp4") == "missing" and download() == "missing there")
assert(io.open(file):read("*a") == "moving\0pictures")
DownLoadVideos.StartCheckFile(url, file)
assert(#heard == 2, "each callback is used once")
assert(check(url) == "there")

-- Who turns to another video meanwhile gets the first one's bytes under its own name, and hears nothing of it.
local write = require("write_file")
write(A .. "/web/long.mp4", "a long video")
for _, isThere in ipairs({ true, false }) do
    write(A .. "/web/habits", "/long.mp4 pause\n")
    local first, second = A .. "/videos/first.mp4", A .. "/videos/second.mp4"
    check(url .. "/long.mp4", first)
    DownLoadVideos.DownLoadVideo()
    driver.wait(function() return progress[#progress] == 50 end)
    if isThere then write(second, "another") end
    local said = check(url .. "/intro.mp4", second)
    write(A .. "/web/habits", "")
    driver.wait(function() return io.open(first) end)
    driver.wait(70)
    assert(io.open(first):read("*a") == "a long video")
    assert(said == (isThere and "there" or "missing") and #heard == 1 and #progress == 0)
    assert(not isThere == not io.open(second) and (not isThere or io.open(second):read("*a") == "another"))
    os.remove(first)
    os.remove(second)
end

DownLoadVideos.ClearUp()
DownLoadVideos.StartCheckFile(url, A .. "/other.mp4")
assert(#heard == 1)
