-- The host calls what this module returns once a frame, until it answers true: time to load without a standstill.
local modules = { "console", "Types.Vector4", "settings", "touches", "game" }
local loaded = 0

return function()
    loaded = loaded + 1
    require(modules[loaded])
    return loaded == #modules
end
