-- Scripts send bug reports, hear why that failed, and can't read the settings that are secrets.
--! options --set bugReportOrigin=origin --set LuaConsoleSecret=secret
local url = require("http_server")()
local file = EntryPoint.AssetsPath .. "/report"
require("write_file")(file, "bytes")

local function submit(address, path)
    return select(2, pcall(ZORBBugSubmit.Instance.submit, ZORBBugSubmit.Instance, "game", address, path, "text"))
end
assert(submit(url .. "/echo", file) == true)
assert(submit(url .. "/silent", file .. ".missing") == false, "nothing is sent: that page would never answer")
assert(submit(url .. "/silent", EntryPoint.AssetsPath) == false, "a folder can't be read")
assert(submit(url .. "/nowhere", file):find("404"))
assert(type(submit("http://127.0.0.1:1/", file)) == "string", "no connection")
for _, address in ipairs { "file://" .. file, "ftp://127.0.0.1/", "" } do
    assert(submit(address, file):find("request is not a http request"), address)
end

assert(EntryPoint.LuaConsolePort == 0 and EntryPoint.LuaConsoleSecret == nil and EntryPoint.bugReportOrigin == nil)
