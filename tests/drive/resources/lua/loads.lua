-- Watches loads. Assets are called by their file names without endings: "wall", "paint", "red".
local loads = {}

local folders = { red = "textures/%s.png", floor = "maps/%s.bytes", paint = "models/%s.mat", square = "models/%s.mesh",
                  kept = "models/%s.mesh", delayed = "models/%s.mesh" }
function loads.path(name) return (folders[name] or "models/%s.prefab"):format(name) .. ".z3kext" end

function loads.same(found, wanted)
    if found ~= wanted then error(("%q expected, found %q"):format(tostring(wanted), tostring(found)), 2) end
end

local function names(text)
    local list = {}
    for name in text:gmatch("/(%w+)%.") do list[#list + 1] = name end
    table.sort(list)
    return table.concat(list, " ")
end

-- The log since the last call, a line for each message.
function loads.logged()
    local lines = {}
    for i, entry in ipairs(driver.log()) do lines[i] = entry.text end
    return table.concat(lines, "\n")
end

-- The files that were read since the last call, each as often as it was.
function loads.read()
    local text = GameUtil.GetIOLog()
    GameUtil.EnableIOLog(true)
    return names(text)
end
GameUtil.EnableIOLog(true)

-- The open bundles. Empties the log.
function loads.open()
    loads.logged()
    GameUtil.PrintResourceCache()
    return names(assert(loads.logged():match("^Cached Bundle: \n(.*)")))
end

-- Returns once a sweep has ended, which also shows that no load is in flight.
function loads.sweep()
    local isDone
    collectgarbage()
    collectgarbage()
    GameUtil.UnloadUnusedAssets(function() isDone = true end)
    driver.wait(function() return isDone end)
end

local told = {}
function loads.ask(name, ...)
    GameUtil.AsyncLoad(loads.path(name), function(asset) told[#told + 1] = asset and asset.name or "nil" end, ...)
end
-- What the callbacks of `ask` have got since the last call, after so many frames.
function loads.told(frames)
    if frames then driver.wait(frames) end
    local text = table.concat(told, " ")
    told = {}
    return text
end

return loads
