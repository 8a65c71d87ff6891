-- Scripts ask a directory server that can't answer, and are told so once. What is logged, and whether the client has
-- tried, by the server's line in the platform configuration.
--! case no server: --set "UserName=no server"
--! case no port: --set "UserName=no port"
--! case bad port: --set "UserName=bad port"
--! case port 0: --set "UserName=port 0"
--! case bad address: --set "UserName=bad address"
--! case nobody there: --set "UserName=nobody there"
local unknown, late = "^the directory server is not known: ", "RefreshDirCoroutine time out"
local cases = {
    ["no server"]    = { "", unknown },
    ["no port"]      = { "<dir_server address='http://127.0.0.1:1'/>", unknown },
    ["bad port"]     = { "<dir_server address='http://127.0.0.1:1' port='x'/>", unknown },
    ["port 0"]       = { "<dir_server address='http://127.0.0.1:1' port='0'/>", "^$" },
    ["bad address"]  = { "<dir_server address='nowhere' port='80'/>", late, tries = true },
    ["nobody there"] = { "<dir_server address='http://127.0.0.1:1' port='80'/>", late, tries = true },
}
local case = cases[EntryPoint.UserName]
local path = EntryPoint.AssetsPath .. "/config.xml"
require("write_file")(path, "<all><android>" .. case[1] .. "</android></all>")
EntryPoint.platform_config_path_by_web = path

local answers = {}
driver.log()
GameUtil.RefreshDir(0.2, function(success) answers[#answers + 1] = success end)
assert(#answers == (case.tries and 0 or 1))
driver.wait(20)
assert(#answers == 1 and answers[1] == false)
local texts = {}
for _, entry in ipairs(driver.log()) do texts[#texts + 1] = entry.text end
assert(table.concat(texts, "\n"):find(case[2]), table.concat(texts, "\n"))
