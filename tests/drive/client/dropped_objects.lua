-- What scripts have dropped never holds more memory than their own heap and some megabytes.
local heap = {}
for i = 1, 100000 do heap[i] = { i } end
collectgarbage()
local limit = collectgarbage("count") * 1024 + 8e6

local function check(name, bytes, rounds, make)
    collectgarbage()
    local before, most = Debug.GetObjectCount(), 0
    for _ = 1, rounds do
        make()
        most = math.max(most, Debug.GetObjectCount() - before)
    end
    assert(most * bytes < limit, ("%s: %d were held at once"):format(name, most))
end

local block = ("x"):rep(65536)
check("buffers", 65536, 1500, function() return Octets.fromString(block) end)
check("buffers that grow", 65536, 1500, function() OctetsStream.OctetsStream():push_bytes(block, #block) end)
check("textures", 256 * 256 * 4, 400, function() return Texture2D.Texture2D(256, 256, TextureFormat.RGBA32) end)
assert(#heap > 0)
