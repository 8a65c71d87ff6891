-- Plays the sample at random: fingers, keys, resizes, pauses, scene loads and a server that comes and goes. Nothing is
-- logged as an error, and the second half leaves nothing behind. FUZZ_ROUNDS=36000 is an hour of game time.
--! options --lua @SAMPLE@/packages/lua --size 480x270
--! timeout 7200
local fuzz, peer = require("fuzz"), require("peer")
local random, pick = fuzz.random, fuzz.pick
local frames = fuzz.rounds(1200)
driver.step(0.1)

local function wait(count)
    driver.wait(count)
    for _, entry in ipairs(driver.log()) do
        if entry.kind ~= "Message" and entry.kind ~= "Warning" and not peer.isBrokenRead(entry.text) then
            error(("frame %d: %s"):format(driver.frame(), entry.text), 0)
        end
    end
end

local port, server = peer.start("--echo 0")
local function switchServer()
    if server then server:close() end
    server = not server and select(2, peer.start("--echo 0 --port " .. port)) or nil
end

local held, fingers = {}, {}   -- keys; and by finger, where it is
local keys = { "w", "a", "s", "d", "Digit1", "Digit2", "Digit3", "Space", "b", "c", "g", "h", "i", "k", "l", "m", "n", "r",
    "t", "Return", "Backspace", "Left" }
local function switchKey(key)
    held[key] = not held[key] or nil
    driver.key(key, held[key] or false)
end

-- Mostly near an edge, where the panels are.
local function somewhere()
    local function along(size)
        local share = random(1000) / 1000
        return size * pick({ share, share * share / 2, 1 - share * share / 2 })
    end
    return { along(Screen.width), along(Screen.height) }
end

local function moveFinger()
    local finger = pick({ 1, 1, 1, 2, 2, 3 })
    local from = fingers[finger]
    local at = from and { from[1] + random(81) - 41, from[2] + random(81) - 41 } or somewhere()
    local phase = from and pick({ "moved", "moved", "moved", "ended", "ended", "canceled" }) or "began"
    if phase == "ended" then at = from end
    driver.touch(finger, phase, at[1], at[2])
    fingers[finger] = (phase == "began" or phase == "moved") and at or nil
end

local function loadScene()
    driver.key("F5", true)
    wait(1)
    driver.key("F5", false)
end

local deeds = {   -- each with its weight
    { 900, moveFinger },
    { 200, function()
        local at = somewhere()
        driver.touch(4, "began", at[1], at[2])
        wait(1)
        driver.touch(4, "ended", at[1], at[2])
    end },
    { 400, function() switchKey(pick(keys)) end },
    { 40, function() driver.text(pick({ "hello ", "[item 2]", "[fire]", "[1]", "<b>[ff0000]", "山谷", "[-]&" })) end },
    { 30, function() driver.wheel(random(7) - 4) end },
    { 10, function() driver.resize(63 + random(600), 63 + random(400)) end },
    { 10, function() driver.pixel(0, 0) end },   -- only a picture that is looked at is drawn
    { 6, function()
        driver.pause(true)
        wait(random(3))
        driver.pause(false)
    end },
    { 4, switchServer },
    { 3, loadScene },
}
local totalWeight = 0
for _, deed in ipairs(deeds) do totalWeight = totalWeight + deed[1] end

local function play(count)
    local last = driver.frame() + count
    while driver.frame() < last do
        local lot = random(totalWeight)
        for _, deed in ipairs(deeds) do
            lot = lot - deed[1]
            if lot <= 0 then
                deed[2]()
                break
            end
        end
        wait(random(3) - 1)
    end
end

local function countLines(command)
    local listing = io.popen(command .. " | wc -l")
    local count = listing:read("*n")
    listing:close()
    return count
end

-- Back to the first scene with nothing held, and all let go that nobody uses.
local function sweep()
    for key in pairs(held) do switchKey(key) end
    for finger, at in pairs(fingers) do driver.touch(finger, "canceled", at[1], at[2]) end
    fingers = {}
    if not server then switchServer() end
    driver.resize(480, 270)
    wait(2)
    loadScene()
    driver.wait(function() return require("players").isInScene end, 60)
    wait(20)
    driver.pixel(0, 0)
    for _ = 1, 2 do
        local isSwept
        collectgarbage()
        GameUtil.ClearDirtyObjects()
        GameUtil.ReleaseDelayedResource()
        GameUtil.UnloadUnusedAssets(function() isSwept = true end)
        driver.wait(function() return isSwept end, 60)
    end
    collectgarbage()
end

local function counter(class) return function() return driver.objects(class) end end

-- Each with the room that its pools and caches may take: effects, voices, draw calls, terrain patches, font pages,
-- names that scripts have used, and in the heap the graphics driver's compiled shaders and its scratch memory.
local stocks = {
    objects = { 40, counter("GameObject") },
    components = { 80, counter("Component") },
    meshes = { 60, counter("Mesh") },
    materials = { 15, counter("Material") },
    textures = { 15, counter("Texture") },
    templates = { 4, counter("Template") },
    descriptors = { 4, function() return countLines("ls /proc/$PPID/fd") end },
    -- Without the pool of workers, which grows to its limit when work happens to come at once.
    threads = { 1, function() return countLines("grep -vx worker /proc/$PPID/task/*/comm") end },
    ["megabytes of heap"] = { 150, function() return GameUtil.GetUsedHeap() / 1e6 end },
    ["kilobytes of scripts"] = { 300, function() return collectgarbage("count") end },
    references = { 20, function()
        local count = 0
        for _, value in pairs(debug.getregistry()) do count = count + (type(value) == "number" and 0 or 1) end
        return count
    end },
}

SetUserName("anna", "", "127.0.0.1", port, 0)
loadScene()
play(frames / 2)
sweep()
for _, stock in pairs(stocks) do stock.atHalf = stock[2]() end
play(frames / 2)
sweep()

local grown = {}
for name, stock in pairs(stocks) do
    local now = stock[2]()
    io.stderr:write(("%s: %d, then %d\n"):format(name, stock.atHalf, now))
    if now > stock.atHalf + stock[1] then table.insert(grown, name) end
end
if grown[1] then
    for _, root in ipairs(driver.roots()) do io.stderr:write("root: ", root.gameObject.name, "\n") end
    error("grown: " .. table.concat(grown, ", "))
end
