-- Without its resource packages the client gives up.
--! exit 2
--! options --set SepFile=false
assert(not driver.started())
local texts = {}
for _, entry in ipairs(driver.log()) do
    if entry.kind == "Error" then texts[#texts + 1] = entry.text end
end
assert(table.concat(texts, "\n") == "Failed to open resource package: package/3rd.png\n" ..
    "Failed to initialize file packages\nFailed to initialize game", table.concat(texts, "\n"))
