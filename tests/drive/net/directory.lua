-- Scripts ask the directory server for the current versions.
local folder = EntryPoint.AssetsPath .. "/web"
os.execute("mkdir '" .. folder .. "'")
local function write(name, text) require("write_file")(folder .. "/" .. name, text) end
write("config.xml", ("<all><android><dir_server address='%s' port='80'/></android></all>"):format(
    require("http_server")(folder)))
EntryPoint.platform_config_path_by_web = folder .. "/config.xml"

local answers
local function refresh(timeout)
    answers = {}
    GameUtil.RefreshDir(timeout, function(success) answers[#answers + 1] = success end)
end
local function expect(success)
    driver.wait(function() return #answers > 0 end)
    driver.wait(3)
    assert(#answers == 1 and answers[1] == success, "one answer")
end

assert(GameUtil.GetDirVersion() == nil and GameUtil.GetServerList() == nil)
write("version.txt", "list")
refresh(0.5)
expect(false)
assert(GameUtil.GetDirVersion() == nil, "one of the two files is missing")
-- The request outlives its time limit; it must not answer the next one.
driver.wait(function()
    for _, line in ipairs(driver.log()) do
        if line.text == "HTTP status 404" then return true end
    end
end)

write("version.xml", "<version/>")
refresh(10)
expect(true)
assert(GameUtil.GetDirVersion() == "<version/>")

-- Without a time limit worth the name there is one frame for the answer. Nobody has to wait for it.
os.remove(folder .. "/version.xml")   -- or a fast server could be in time
refresh(0)
assert(#answers == 0)
driver.wait()
assert(#answers == 1 and answers[1] == false)
GameUtil.RefreshDir(0, "nobody")
driver.wait(3)
