-- With the setting IsQHVEditor the host loads this in place of "preload", and starts the workshop in place of the game.
return function()
    for _, name in ipairs({ "console", "Types.Vector4", "settings", "touches", "workshop" }) do require(name) end
    return true
end
