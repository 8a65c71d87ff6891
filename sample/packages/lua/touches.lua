-- The host calls all of these. A module that wants to hear of fingers or keys puts its own function in their place.
for _, name in ipairs({ "OnClickScreen", "OnTouchDown", "OnTouchMoved", "OnTouchDownInUI", "OnTouchMovedInUI",
                        "OnTouchUp", "OnTouchZoom", "OnKeyboard", "OnYawChanged" }) do
    _G[name] = function() end
end
