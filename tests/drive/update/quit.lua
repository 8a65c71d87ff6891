-- The client ends in the middle of any download. This server would stay silent until the client gave up, which it
-- would log.
--! options --early --set IsBeta=true
local updates = require("updates")
local script = updates.web .. "/quit.lua"
updates.put("quit.lua", ([[
    driver.wait(function()
        local requests = io.open("%s/requests")
        return requests and requests:read("*a"):find(EntryPoint.UserName, 1, true)
    end, 60)
    print("quits now")]]):format(updates.web))
local function quitAt(path)
    updates.requests()
    updates.habits(path .. " silent")
    local output = updates.secondClient(("--early --drive '%s' --set UserName=%s"):format(script, path)):read("*a")
    assert(output:find("quits now") and not output:find("Exception") and not output:find("Download failed"), output)
end

updates.banks({ { "a.bnk", "new" } })
updates.patch("1.5.1", { ["lua/patched.lua"] = "return 1" })
for _, path in ipairs({ "version.xml", ".QHVZP", "index.idx", "a.bnk" }) do quitAt(path) end
