-- A client that ends while downloads are being written leaves whole files, and nothing else.
local folder = EntryPoint.AssetsPath .. "/web"
local write = require("write_file")
local size = 1000000
write(folder .. "/source", ("x"):rep(size))
write(folder .. "/script.lua", ([[
    local folder = "%s"
    for i = 1, 20 do GameUtil.downLoadUrl("file://" .. folder .. "/source", folder .. "/" .. i, print) end
    driver.wait(function() return io.open(folder .. "/1") end)
]]):format(folder))
assert(os.execute(([["$(readlink /proc/$PPID/exe)" --headless --assets '%s/assets' --lua '%s' --set SepFile=true \
    --drive '%s/script.lua']]):format(folder, EntryPoint.LuaPath, folder)) == 0)

for name in io.popen("ls '" .. folder .. "'"):lines() do
    if name ~= "source" and name ~= "script.lua" and name ~= "assets" then
        assert(tonumber(name) and #io.open(folder .. "/" .. name):read("*a") == size, name)
    end
end
