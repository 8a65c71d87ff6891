-- A new program finds the resources that the patch engine left for the old one, and starts afresh.
--! options --early --set IsBeta=true
local updates, write = require("updates"), require("write_file")
local function keptByNextStart(before)
    updates.secondClient("--frames 1", before):read("*a")
    local kept = ""
    for _, name in ipairs{ "cache/old", "ui/patched.txt", "account.sv" } do
        kept = kept .. (updates.read(updates.assets .. "/" .. name) or "")
    end
    return kept
end
updates.patch("1.5.1", { ["lua/patched.lua"] = "return 1", ["ui/patched.txt"] = "patched " })
updates.finish()
write(updates.assets .. "/cache/old", "cache ")
write(updates.assets .. "/account.sv", "account")
updates.same(keptByNextStart(), "cache patched account")

-- A reset that ends halfway, here at a folder too deep to be emptied, leaves what tells the patched files from others.
updates.ship("res_base/res_base_version.xml", "<v value='1.6.0'/>")
updates.announce("1.6.0")
updates.run("mkdir -p '%s/stuck%s'", updates.assets, ("/a"):rep(300))
updates.same(keptByNextStart("ulimit -n 256"), "account")
assert(os.rename(updates.assets .. "/stuck", updates.assets .. "/deep"))

updates.ship("res_base/res_base_version.xml", "<v value='1.7.0'/>")
updates.announce("1.7.0")
updates.same(keptByNextStart(), "account")
assert(not os.rename(updates.assets .. "/deep", updates.assets .. "/stuck"), "a reset deletes every folder")
