-- A new program finds the resources that the patch engine left for the old one, and starts afresh.
--! options --early --set IsBeta=true
local updates, write = require("updates"), require("write_file")
local function keptByNextStart()
    updates.secondClient("--frames 1"):read("*a")
    return (updates.read(updates.assets .. "/cache/old") or "") .. (updates.read(updates.assets .. "/account.sv") or "")
end
updates.patch("1.5.1", { ["lua/patched.lua"] = "return 1" })
updates.finish()
write(updates.assets .. "/cache/old", "cache ")
write(updates.assets .. "/account.sv", "account")
updates.same(keptByNextStart(), "cache account")

updates.ship("res_base/res_base_version.xml", "<v value='1.6.0'/>")
updates.announce("1.6.0")
updates.same(keptByNextStart(), "account")
