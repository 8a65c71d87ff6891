-- One key a frame reaches the scripts, and on a phone only one key at all.
local heard
function OnKeyboard(code) heard = heard .. code .. " " end

-- What is heard while the keys go down, stay for a frame and go up.
local function press(keys)
    heard = ""
    for _, down in ipairs({ true, true, false }) do
        for key in keys:gmatch("%S+") do driver.key(key, down) end
        driver.wait()
        heard = heard .. "|"
    end
    return heard
end

assert(press("w") == "|||" and press("KeypadDivide") == "100 |||")

driver.device { platform = 2 }   -- Windows
for keys, expected in pairs {
    ["w"] = "119 |119 ||",
    ["w d"] = "100 |100 ||",
    ["LeftControl m"] = "306 |306 ||",
    ["Tab m"] = "9 |109 ||",
    ["k"] = "||106 |",
    ["; h"] = "||59 |",
    ["Escape Space"] = "32 |||",
    ["KeypadDivide a"] = "100 |97 ||",
    ["PageUp w KeypadDivide"] = "|||",
    ["x"] = "|||",
} do
    assert(press(keys) == expected, keys .. ": " .. heard)
end
