-- Scripts hear of the engine's log, and have a key for their console.
local error, warning, message = 0, 2, 3

-- What was logged before they could hear comes first, then each message once, whatever they do about it.
local heard = {}
function OnOzmicLog(kind, text)
    heard[#heard + 1] = { kind = kind, text = text }
    print("heard " .. text)
    if text == "LUA:fail" then nothing.at.all() end
end
print("fail")
assert(heard[1].text:find("After Update", 1, true) == 1 and heard[1].kind == warning, heard[1].text)
assert(heard[#heard].text == "LUA:fail" and heard[#heard].kind == message, heard[#heard].text)

heard = {}
warn("w")
Debug.LogError("e")
assert(#heard == 3, "a warning is told once, an error is followed by its stack")
assert(heard[1].text == "LUA:w" and heard[2].text == "LuaError:e" and heard[3].kind == error)

-- Shift and the key in the corner. Without a console nothing happens.
local function press()
    driver.key("BackQuote", true)
    driver.wait()
    driver.key("BackQuote", false)
    driver.wait()
end
driver.key("LeftShift", true)
press()
local toggled = 0
function ToggleDebugConsole() toggled = toggled + 1 end
press()
driver.key("LeftShift", false)
press()
assert(toggled == 1, toggled)

-- There is one that counts, and the scripts go on hearing when another ends.
assert(ECDebug.Instance == Scene.Find("Boot"):GetComponent("ECDebug"))
GameObject.New("other"):AddComponent("ECDebug"):DestroyImmediate()
print("still")
assert(heard[#heard].text == "LUA:still")
